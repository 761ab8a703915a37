using Client;
using Server;

namespace VelkGame;

// Soldiers improve by using up others.
public sealed partial class DevelopModel
{
    public void AddSoldierExp(int soldierUid, List<int> consumed)
    {
        List<int> others = [.. consumed];
        ConfirmConsumption(soldierUid, others, () =>
        {
            var request = new SetWarriorLevelUp { warriorId = soldierUid };
            request.warriorList.AddRange(others.Select(uid => new Common.Warrior { warriorId = uid }));
            Send<SetWarriorLevelUpReply>(
                new() { setWarriorLevelUp = request }, _ => ApplySoldierExp(soldierUid, others), ComDef.SoldierLvUpUITask);
        });
    }

    public void SoldierUpStar(int soldierUid, List<int> consumed)
    {
        List<int> others = [.. consumed];
        ConfirmConsumption(soldierUid, others, () =>
        {
            var request = new SetWarriorStarUp { warriorId = soldierUid };
            request.warriorList.AddRange(others.Select(uid => new Common.Warrior { warriorId = uid }));
            Send<SetWarriorStarUpReply>(new() { setWarriorStarUp = request }, _ => ApplySoldierStar(soldierUid, others));
        });
    }

    /// <summary>
    /// Asks for confirmation before using up soldiers that were leveled up, or that have more stars than the improved one.
    /// </summary>
    private static void ConfirmConsumption(int soldierUid, List<int> consumed, Action send)
    {
        if (!Owned.GetSoldier(soldierUid, out SoldierDevelopData? soldier)) return;
        if (consumed.Exists(uid => Owned.GetSoldier(uid, out SoldierDevelopData? other)
            && (other.m_Stars > soldier.m_Stars || other.m_Level > 1)))
            PopUpUtil.Confirm(Texts.AskUseBetterSoldiers, send);
        else
            send();
    }

    private static void ApplySoldierExp(int soldierUid, List<int> consumed)
    {
        int exp = consumed.Sum(uid => Owned.GetSoldier(uid, out SoldierDevelopData? other) ? other.FurnishExp : 0);
        foreach (int uid in consumed) Owned.RemoveSoldier(uid);
        UIManager.Instance.CloseUI(ComDef.SoldierLvUpUITask);
        if (!Owned.GetSoldier(soldierUid, out SoldierDevelopData? soldier)) return;
        int before = soldier.m_Level;
        bool gained = soldier.AddExp(exp);
        int levels = soldier.m_Level - before;
        if (levels > 0) EventManager.BrocastT(EMDevelopEventType.OnUpdateSoldier_Level, soldier);
        if (gained) EventManager.BrocastT(EMDevelopEventType.OnUpdateSoldier_Exp, soldier);
        NotifySoldierImprovement(soldier, consumed, [], levels > 0
            ? DevelopDataMgr.GetGainTexts(CityUtil.GetIntIntFloat(soldier.m_SoldierListConfig.UpAttribute), levels) : []);
    }

    private static void ApplySoldierStar(int soldierUid, List<int> consumed)
    {
        foreach (int uid in consumed) Owned.RemoveSoldier(uid);
        UIManager.Instance.CloseUI(ComDef.SoldierStarUpUITask);
        if (!Owned.GetSoldier(soldierUid, out SoldierDevelopData? soldier)) return;
        List<SoldierChange> changes = GetNextStarChanges(soldier);
        soldier.SoldierUpStar();
        EventManager.BrocastT(EMDevelopEventType.OnUpdateSoldier_Star, (soldier, true));
        NotifySoldierImprovement(soldier, consumed, changes, DevelopDataMgr.GetGainTexts(changes.Select(change => change.Gain)));
    }

    /// <summary>Returns how the next star would change a soldier's bonuses.</summary>
    internal static List<SoldierChange> GetNextStarChanges(SoldierDevelopData soldier)
    {
        List<IntIntFloat> old = CityUtil.GetIntIntFloat(soldier.m_StarUpConfig?.Attribute);
        return
        [
            .. from now in CityUtil.GetIntIntFloat(soldier.m_NextStarUpConfig?.Attribute)
               let then = old.Find(bonus => bonus.m_Key1 == now.m_Key1)
               where then != null
               select new SoldierChange(then, now),
        ];
    }

    private static void NotifySoldierImprovement(
        SoldierDevelopData soldier, List<int> consumed, List<SoldierChange> changes, List<StringString> gains)
    {
        EventManager.BrocastT(DevelopEvents.SoldierImproved, new SoldierImprovement(soldier, consumed, changes, gains));
        EventManager.BrocastT(EMDevelopEventType.OnCheckHeroSoldierState);
    }
}
