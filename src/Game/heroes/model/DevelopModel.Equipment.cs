using Client;
using Common;
using Server;

namespace VelkGame;

// Equips heroes, crafts equipment, exchanges fragments, and lets heroes inherit from each other.
public sealed partial class DevelopModel
{
    private const int Diamonds = (int)CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND;

    /// <summary>Equips a hero with the item that belongs in a slot.</summary>
    public void OnEquipEquipment(int heroUid, EquipmentData slot)
    {
        ItemBase? item = Player.GetItemByConfigID(slot.m_EquipmentID);
        if (item == null) return;

        var request = new SetHeroEquip { heroId = heroUid, gridId = slot.m_GridID, itemId = item.InstanceId };
        Send<SetHeroEquipReply>(new() { setHeroEquip = request }, _ => FillEquipmentSlot(heroUid, slot));
    }

    private static void FillEquipmentSlot(int heroUid, EquipmentData slot)
    {
        if (!Owned.GetHero(heroUid, out HeroDevelopData? hero)) return;

        // Compare the slot's number and the item. Two slots can need the same item, and after a promotion, a slot can need a
        // different one.
        EquipmentData? currentSlot = hero.m_EquipmentList.Find(
            current => current.m_GridID == slot.m_GridID && current.m_EquipmentID == slot.m_EquipmentID);
        if (currentSlot == null) return;

        currentSlot.m_Equiped = true;
        hero.UpdateProp();
        UIManager.Instance.CloseUI(ComDef.DevelopEquipmentUITask);
        EventManager.BrocastT(DevelopEvents.HeroEquipped, (hero, currentSlot));
        EventManager.BrocastT(EMDevelopEventType.OnCheckHeroSoldierState);
    }

    /// <summary>
    /// Equips a hero with the item that belongs in a slot. Called by the tutorial, which identifies the slot by its index.
    /// </summary>
    public void HeroAddEquipment(int roleId, int index)
    {
        if (!Owned.GetHero4RoleId(roleId, out HeroDevelopData? hero)) return;

        EquipmentData? slot = hero.m_EquipmentList.ElementAtOrDefault(index);
        if (slot is { m_Equiped: false }) OnEquipEquipment(hero.m_Uid, slot);
    }

    /// <summary>Crafts an item if the player has all its direct ingredients.</summary>
    public void OnComposeEquipment(int heroUid, EquipmentData slot) =>
        CraftItem(heroUid, slot.m_EquipmentID, slot.CanCompose, slot.m_ComposeList);

    /// <summary>Crafts an item. If components are missing, crafts them first.</summary>
    public void OnQuickComposeEquipment(int heroUid, EquipmentData slot)
    {
        List<IntInt> ingredients = Owned.GetQuickComposeEquipments(slot.m_EquipmentID, slot.m_NeedNum, out _);
        CraftItem(heroUid, slot.m_EquipmentID, slot.CanQuickCompose, ingredients);
    }

    /// <param name="needStarUp">
    /// Whether to add a star right after the exchange. The player must already have enough coins for the star.
    /// </param>
    public void OnExchangeFragment(int heroUid, int count, bool needStarUp)
    {
        // If the hero already has enough fragments for the star, nothing has to be exchanged.
        if (count == 0)
        {
            if (needStarUp) HeroUpStar(heroUid);
            UIManager.Instance.CloseUI(ComDef.FragmentExchangeUITask);
            return;
        }

        if (!Owned.GetHero(heroUid, out HeroDevelopData? hero)) return;

        ItemBase? fragments = Player.GetItemByConfigID(ProgressionRules.UniversalFragment);
        if (fragments == null) return;
        if (needStarUp && !CheckCanPay(hero.StarUpConsume)) return;

        var request = new SetHeroFragment { itemId = fragments.InstanceId, mHeroId = hero.m_RoleID, exchangeNum = count };
        Send<SetHeroFragmentReply>(new() { setHeroFragment = request }, _ => FinishFragmentExchange(hero, needStarUp));
    }

    private void FinishFragmentExchange(HeroDevelopData hero, bool needStarUp)
    {
        EventManager.BrocastT(DevelopEvents.FragmentsExchanged, hero);
        UIManager.Instance.CloseUI(ComDef.FragmentExchangeUITask);
        if (needStarUp) HeroUpStar(hero.m_Uid);
        else TipsUtil.OpenTips(Texts.FragmentsExchanged);
    }

    /// <summary>Exchanges fragments for a new hero.</summary>
    public void OnHeroCompose(NotOwnedHeroData hero)
    {
        if (!hero.m_CanCompose) return;

        var request = new SetHeroMerge { mHeroId = hero.m_Config.RoleID };
        NetworkManager.Instance.Send<SetHeroMergeReply>(
            new ClientMessage { setHeroMerge = request }, reply => AddComposedHero(reply, hero.m_Config));
    }

    private static void AddComposedHero(SetHeroMergeReply reply, RoleListConfig role)
    {
        if (reply.hero is null) return;

        // Only use the hero's ID from the reply, because a new hero always starts at its initial level.
        int uid = reply.hero.heroId;
        if (!Owned.GetHero(uid, out HeroDevelopData? newHero))
            newHero = Owned.AddHeroAsNew(new HeroDevelopData(uid, role, HeroOwner.Player));
        EventManager.BrocastT(DevelopEvents.HeroReceived, newHero);
        EventManager.Brocast(EventNameConstant.EventOnRefreshHeroRedPoint);
    }

    /// <summary>Asks the player to confirm the price, and then lets one hero inherit from another.</summary>
    /// <param name="costType">1 to pay with diamonds; anything else to pay with inheritance cards.</param>
    /// <param name="warning">A warning to show before the question about the price.</param>
    public void OnClickExtend(int costType, HeroDevelopData receiver, HeroDevelopData giver, string warning = "")
    {
        // An earlier inheritance may use up the last cards, and then the server charges diamonds for this one. Wait until the new
        // price can be shown.
        if (!NetworkManager.Instance.CheckIsAnswered(request => request.setHeroExtend != null)) return;

        bool isPaidWithDiamonds = costType == Diamonds;
        if (isPaidWithDiamonds && PlayerContext.UserBase.Diamond < Owned.m_ExtendDiamondCost)
        {
            TipsUtil.OpenTips(Localize(Texts.ExtendLacks, Owned.m_ExtendItemCost, Owned.m_ExtendDiamondCost));
            return;
        }

        string question = isPaidWithDiamonds
            ? Localize(Texts.AskSpendDiamonds, Owned.m_ExtendDiamondCost)
            : Localize(Texts.AskUseInheritCards, Owned.m_ExtendItemCost);
        PopUpUtil.Confirm(warning + question, () => RequestInheritance(receiver, giver));
    }

    private static void RequestInheritance(HeroDevelopData receiver, HeroDevelopData giver)
    {
        var request = new Client.SetHeroExtend { heroId1 = giver.m_Uid, heroId2 = receiver.m_Uid };
        Send<SetHeroExtendReply>(new() { setHeroExtend = request }, reply =>
        {
            if (reply.hero1 != null) Owned.UpdateHero(reply.hero1.heroId, reply.hero1);
            if (reply.hero2 != null) Owned.UpdateHero(reply.hero2.heroId, reply.hero2);
            EventManager.BrocastT(DevelopEvents.LevelsInherited, receiver);
        });
    }

    private static void CraftItem(int heroUid, int itemId, bool canCompose, List<IntInt> ingredients)
    {
        if (!canCompose)
        {
            Debug.LogError("所需装备不足");
            return;
        }

        var request = new SetHeroEquipMerge { mItemId = itemId };
        foreach (IntInt ingredient in ingredients)
        {
            ItemBase? item = Player.GetItemByConfigID(ingredient.m_Key);
            if (item != null) request.itemList.Add(item.ToItem(ingredient.m_Value));
        }
        Send<SetHeroEquipMergeReply>(
            new() { setHeroEquipMerge = request }, _ => EventManager.BrocastT(DevelopEvents.ItemCrafted, heroUid));
    }
}
