using Client;
using Server;

namespace VelkGame;

// Levels up soldiers and adds stars to them. Both use up other soldiers.
public sealed partial class DevelopModel
{
    public void AddSoldierExp(int soldierUid, List<int> consumed)
    {
        // Copy the list, because the caller may change it before the player has confirmed.
        List<int> others = [.. consumed];
        ConfirmConsumption(soldierUid, others, SendLevelUpRequest);

        void SendLevelUpRequest()
        {
            var request = new SetWarriorLevelUp { warriorId = soldierUid };
            request.warriorList.AddRange(others.Select(uid => new Common.Warrior { warriorId = uid }));
            Send<SetWarriorLevelUpReply>(
                new() { setWarriorLevelUp = request }, _ => AddExpToSoldier(soldierUid, others),
                ComDef.SoldierFastLvUpUITask, ComDef.SoldierLvUpUITask);
        }
    }

    public void SoldierUpStar(int soldierUid, List<int> consumed)
    {
        // Copy the list, because the caller may change it before the player has confirmed.
        List<int> others = [.. consumed];
        ConfirmConsumption(soldierUid, others, SendStarRequest);

        void SendStarRequest()
        {
            var request = new SetWarriorStarUp { warriorId = soldierUid };
            request.warriorList.AddRange(others.Select(uid => new Common.Warrior { warriorId = uid }));
            Send<SetWarriorStarUpReply>(new() { setWarriorStarUp = request }, _ => AddStarToSoldier(soldierUid, others));
        }
    }

    /// <summary>
    /// Asks the player for confirmation before using up a soldier that has been leveled up, or that has more stars than the
    /// soldier being improved.
    /// </summary>
    private static void ConfirmConsumption(int soldierUid, List<int> consumed, Action onConfirmed)
    {
        if (!Owned.GetSoldier(soldierUid, out SoldierDevelopData? soldier)) return;

        if (consumed.Exists(IsValuableSoldier))
            PopUpUtil.Confirm(Texts.AskUseBetterSoldiers, onConfirmed, dependsOn: () => (soldier.m_Exp, soldier.m_Stars));
        else
            onConfirmed();

        bool IsValuableSoldier(int uid) =>
            Owned.GetSoldier(uid, out SoldierDevelopData? other) && (other.m_Stars > soldier.m_Stars || other.m_Level > 1);
    }

    private static void AddExpToSoldier(int soldierUid, List<int> consumed)
    {
        // Add up the experience first, because it depends on the soldiers that are about to be removed.
        int exp = consumed.Sum(uid => Owned.GetSoldier(uid, out SoldierDevelopData? other) ? other.FurnishExp : 0);
        foreach (int uid in consumed) Owned.RemoveSoldier(uid);
        // Close both screens together. Otherwise, the one below would flash.
        UIManager.Instance.CloseUI(ComDef.SoldierFastLvUpUITask);
        UIManager.Instance.CloseUI(ComDef.SoldierLvUpUITask);
        if (!Owned.GetSoldier(soldierUid, out SoldierDevelopData? soldier)) return;

        int oldLevel = soldier.m_Level;
        bool hasGainedExp = soldier.AddExp(exp);
        int gainedLevels = soldier.m_Level - oldLevel;
        if (gainedLevels > 0) EventManager.BrocastT(EMDevelopEventType.OnUpdateSoldier_Level, soldier);
        if (hasGainedExp) EventManager.BrocastT(EMDevelopEventType.OnUpdateSoldier_Exp, soldier);

        List<StringString> gains = [];
        if (gainedLevels > 0)
        {
            List<IntIntFloat> gainsPerLevel = CityUtil.GetIntIntFloat(soldier.m_SoldierListConfig.UpAttribute);
            gains = DevelopDataMgr.DescribeGains(gainsPerLevel, gainedLevels);
        }
        NotifySoldierImprovement(soldier, consumed, changes: [], gains);
    }

    private static void AddStarToSoldier(int soldierUid, List<int> consumed)
    {
        foreach (int uid in consumed) Owned.RemoveSoldier(uid);
        UIManager.Instance.CloseUI(ComDef.SoldierStarUpUITask);
        if (!Owned.GetSoldier(soldierUid, out SoldierDevelopData? soldier)) return;

        // Get the changes before adding the star. Afterward, GetNextStarChanges would return those of the following star.
        List<SoldierBonusChange> changes = GetNextStarChanges(soldier);
        soldier.SoldierUpStar();
        EventManager.BrocastT(EMDevelopEventType.OnUpdateSoldier_Star, (soldier, IsNew: true));

        List<StringString> gains = DevelopDataMgr.DescribeGains(changes.Select(change => change.Gain));
        NotifySoldierImprovement(soldier, consumed, changes, gains);
    }

    /// <summary>Returns how the next star would change a soldier's bonuses.</summary>
    internal static List<SoldierBonusChange> GetNextStarChanges(SoldierDevelopData soldier)
    {
        List<SoldierBonusChange> changes = [];
        List<IntIntFloat> currentBonuses = CityUtil.GetIntIntFloat(soldier.m_StarUpConfig?.Attribute);
        foreach (IntIntFloat next in CityUtil.GetIntIntFloat(soldier.m_NextStarUpConfig?.Attribute))
        {
            int attribute = next.m_Key1;
            IntIntFloat? current = currentBonuses.Find(bonus => bonus.m_Key1 == attribute);
            if (current != null) changes.Add(new(current, next));
        }
        return changes;
    }

    private static void NotifySoldierImprovement(
        SoldierDevelopData soldier, List<int> consumed, List<SoldierBonusChange> changes, List<StringString> gains)
    {
        EventManager.BrocastT(DevelopEvents.SoldierImproved, new SoldierImprovement(soldier, consumed, changes, gains));
        EventManager.BrocastT(EMDevelopEventType.OnCheckHeroSoldierState);
    }
}
