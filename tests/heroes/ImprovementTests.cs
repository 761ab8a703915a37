using Client;
using Common;
using Server;
using VelkGame.LocalServer;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>Heroes and soldiers grow on the client and on the server alike.</summary>
[Collection("Game")]
public class ImprovementTests : IDisposable
{
    private const int Book = 1104, SmallEssence = 1111, Essence = 1114;

    private readonly PlayerGame _game;

    public ImprovementTests() => _game = new(prepare: Prepare);

    private static DevelopModel Model => PlayerGame.Player.developModel;
    private static DevelopDataMgr Owned => PlayerGame.Roster;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void A_hero_climbs_from_quality_to_quality_and_gets_stronger_at_each_step()
    {
        HeroDevelopData hero = Owned.GetHeroData().Values.First();
        int power = hero.m_Power, top = hero.m_TopLevel;

        _game.DoAndWaitFor(DevelopEvents.HeroImproved, () => Model.AddHeroExp(hero.m_Uid, Stacks(Book, 5)));
        Assert.True(hero.AtTopLevel);
        Stronger();

        EquipmentData slot = hero.m_EquipmentList[0];
        _game.DoAndWaitFor(DevelopEvents.EquipmentComposed, () => Model.OnQuickComposeEquipment(hero.m_Uid, slot));
        _game.DoAndWaitFor(DevelopEvents.EquipmentPutOn, () => Model.OnEquipEquipment(hero.m_Uid, slot));
        Assert.True(slot.m_Equiped);
        Stronger();

        _game.DoAndWaitFor(DevelopEvents.HeroImproved, () => Model.FastHeroUpQuality(hero.m_Uid));
        Assert.Equal((1, 1, false), (hero.m_Quality, hero.m_Level, hero.m_EquipmentList.Exists(empty => empty.m_Equiped)));
        _game.Online.Server.Edit(game => Assert.Equal(top, MissionCounts.GetCount(game, MissionKind.TopHeroLevel, 0)));
        Stronger();

        _game.DoAndWaitFor(DevelopEvents.HeroImproved, () => Model.HeroUpStar(hero.m_Uid));
        Assert.Equal(2, hero.m_Stars);
        Stronger();

        // Who is dressed piece by piece rises without any help.
        _game.DoAndWaitFor(DevelopEvents.HeroImproved, () => Model.AddHeroExp(hero.m_Uid, Stacks(Book, 20)));
        foreach (EquipmentData piece in hero.m_EquipmentList)
        {
            _game.DoAndWaitFor(DevelopEvents.EquipmentComposed, () => Model.OnQuickComposeEquipment(hero.m_Uid, piece));
            _game.DoAndWaitFor(DevelopEvents.EquipmentPutOn, () => Model.OnEquipEquipment(hero.m_Uid, piece));
        }
        _game.DoAndWaitFor(DevelopEvents.HeroImproved, () => Model.HeroUpQuality(hero.m_Uid));
        Assert.Equal(2, hero.m_Quality);
        Stronger();

        void Stronger()
        {
            SameAsServer();
            Assert.InRange(hero.m_Power, power + 1, int.MaxValue);
            power = hero.m_Power;
        }
    }

    [Fact]
    public void Of_two_slots_for_the_same_thing_the_chosen_one_is_filled()
    {
        HeroDevelopData hero = Owned.GetHeroData().Values.First();
        _game.Online.Server.Edit(game => AskTwice(game.Config));
        AskTwice(ConfigDataMgr.Instance);
        Grow(hero, quality: 1);
        EquipmentData second = hero.m_EquipmentList[1];
        _game.DoAndWaitFor(DevelopEvents.EquipmentComposed, () => Model.OnQuickComposeEquipment(hero.m_Uid, second));
        _game.DoAndWaitFor(DevelopEvents.EquipmentPutOn, () => Model.OnEquipEquipment(hero.m_Uid, second));
        Assert.True(second.m_Equiped);
        SameAsServer();

        void AskTwice(ConfigDataMgr tables)
        {
            RoleQualityUpConfig row = tables.GetRoleQualityUpConfigByRoleIDQuality(hero.m_RoleID, 1)!;
            string[] pieces = row.EquipList.Split(';');
            row.EquipList = string.Join(';', [pieces[1], .. pieces[1..]]);
        }
    }

    [Fact]
    public void Two_requests_at_once_change_their_own_heroes()
    {
        HeroDevelopData[] heroes = [.. Owned.GetHeroData().Values.Take(2)];
        var grown = new List<(HeroDevelopData, int)>();
        EventManager.AddListenerT(DevelopEvents.HeroImproved, growth => grown.Add((growth.Hero, growth.Hero.m_Level)));

        Model.AddHeroExp(heroes[0].m_Uid, Stacks(1101, 3));
        Model.AddHeroExp(heroes[1].m_Uid, Stacks(Book, 1));
        _game.Online.WaitUntil(() => grown.Count == 2);

        Assert.Equal(heroes, grown.Select(growth => growth.Item1));
        Assert.True(heroes[1].AtTopLevel && !heroes[0].AtTopLevel);
        SameAsServer();
    }

    [Fact]
    public void What_the_player_cannot_pay_is_refused_and_costs_nothing()
    {
        HeroDevelopData hero = Owned.GetHeroData().Values.First();
        int books = Held(Book), fragments = Held(ProgressionRules.UniversalFragment);
        const CURRENCY_TYPE money = CURRENCY_TYPE.CURRENCY_TYPE_MONEY;
        _game.Online.Server.Edit(game => game.Pay(money, game.Amount(money)));

        Model.AddHeroExp(hero.m_Uid, Stacks(Book, 1));
        PlayerGame.Player.UpdateCurrency4Server(new Currency { type = money });
        Model.OnExchangeFragment(hero.m_Uid, hero.StarUpFragmentNeeds, needStarUp: true);
        _game.Online.Send<GetItemListReply>(new ClientMessage { getItemList = new() });

        Assert.Equal(1, hero.m_Level);
        Assert.Equal((books, fragments), (Held(Book), Held(ProgressionRules.UniversalFragment)));
        SameAsServer();

        int Held(int itemId) => PlayerGame.Player.GetItemNumByConfigID(itemId);
    }

    [Fact]
    public void Skills_and_draugs_grow()
    {
        HeroDevelopData hero = Owned.GetHeroData().Values.First();
        _game.DoAndWaitFor(DevelopEvents.SkillPointsChanged, Model.GetSKillPoint);
        _game.DoAndWaitFor(
            DevelopEvents.SkillPointsChanged, () => Model.HeroSkillLevelUp(hero.m_Uid, hero.m_ActiveSkill!.m_SkillID));
        Assert.Equal((2, Owned.m_SkillPointTotal - 1), (hero.m_ActiveSkill!.m_Level, Owned.m_SkillPoint));

        _game.DoAndWaitFor(
            EMDevelopEventType.OnUpdateHero_DraugAddExp, () => Model.AddDraugExp(hero.m_Uid, 0, Stacks(Essence, 1)));
        _game.Online.WaitUntil(() => hero.m_HeroDraugList[0].m_Level == hero.m_TopLevel);
        SameAsServer();

        Grow(hero, quality: 1);
        Assert.Equal(EMDraugLockState.NeedUnlock, hero.m_HeroDraugList[1].m_UnlockState);
        Draug? drawn = null;
        EventManager.AddListenerT(DevelopEvents.DraugOffered, draug => { drawn = draug; });
        Draw();
        Assert.Equal(-1, hero.m_HeroDraugList[1].m_DraugID);
        Keep();
        // While the next one waits for an answer, the old one is fed; the new one takes that over.
        Draw();
        _game.DoAndWaitFor(
            EMDevelopEventType.OnUpdateHero_DraugAddExp, () => Model.AddDraugExp(hero.m_Uid, 1, Stacks(Essence, 1)));
        Keep();
        Assert.Equal(hero.m_TopLevel, hero.m_HeroDraugList[1].m_Level);

        // Points come back by themselves, one after the other, however often he looks.
        _game.DoAndWaitFor(DevelopEvents.SkillPointsChanged, Model.GetSKillPoint);
        _game.DoAndWaitFor(
            DevelopEvents.SkillPointsChanged, () => Model.HeroSkillLevelUp(hero.m_Uid, hero.m_ActiveSkill!.m_SkillID));
        for (int lacking = 2; lacking >= 0; lacking--)
        {
            Assert.Equal(Owned.m_SkillPointTotal - lacking, Owned.m_SkillPoint);
            _game.Online.App.Step(Owned.m_SkillPointCD + 1);
        }

        void Draw()
        {
            drawn = null;
            Model.DraugRinse(hero.m_Uid, 1);
            _game.Online.WaitUntil(() => drawn != null);
        }

        void Keep()
        {
            RoleDraugListConfig row = ConfigDataMgr.Instance.GetDraugConfigByID(drawn!.mDraugId)!;
            _game.DoAndWaitFor(DevelopEvents.DraugAccepted, () => Model.ReplaceDraug(hero.m_Uid, 1, row, drawn.draugId));
            Assert.Equal(row.DraugID, hero.m_HeroDraugList[1].m_DraugID);
            SameAsServer();
        }
    }

    [Fact]
    public void Skill_points_are_the_servers_whenever_somebody_looks_or_buys()
    {
        HeroDevelopData hero = Owned.GetHeroData().Values.First();
        _game.DoAndWaitFor(DevelopEvents.SkillPointsChanged, Model.GetSKillPoint);
        _game.DoAndWaitFor(
            DevelopEvents.SkillPointsChanged, () => Model.HeroSkillLevelUp(hero.m_Uid, hero.m_ActiveSkill!.m_SkillID));
        _game.DoAndWaitFor(DevelopEvents.SkillPointsChanged, Model.GetSKillPoint);
        _game.Online.App.Step(1);
        Assert.Equal(Owned.m_SkillPointTotal - 1, Owned.m_SkillPoint);

        _game.DoAndWaitFor(DevelopEvents.SkillPointsChanged, Model.BuySkillPoint);
        int bought = Owned.m_SkillPoint;
        _game.Online.App.Step(Owned.m_SkillPointCD + 1);
        Assert.Equal(bought, Owned.m_SkillPoint);

        // With each day they are cheap again, also for whom it brings no VIP level.
        _game.Online.Server.Edit(game => game.Give(CURRENCY_TYPE.CURRENCY_TYPE_VIP_EXP, 1_000_000));
        _game.Online.Send<GetVigorPointReply>(new ClientMessage { getVigorPoint = new() });
        _game.Online.App.Step(1);
        Assert.Equal(1, Owned.m_SkillPointBuyTime);
        _game.Online.AdvanceTime(TimeSpan.FromDays(1));
        _game.Online.WaitUntil(() => Owned.m_SkillPointBuyTime == 0);
    }

    [Fact]
    public void Friends_and_the_academy_make_a_hero_stronger_at_once()
    {
        foreach (NotOwnedHeroData missing in Owned.GetNotOwnedHeroData().Values)
            _game.DoAndWaitFor(DevelopEvents.HeroComposed, () => Model.OnHeroCompose(missing));
        SameAsServer();
        HeroDevelopData[] friends = [.. Owned.GetHeroData().Values];
        foreach (HeroDevelopData friend in friends.Where(friend => friend.m_Stars < friend.m_TopStars))
            _game.DoAndWaitFor(DevelopEvents.HeroImproved, () => Model.HeroUpStar(friend.m_Uid));
        SameAsServer();

        PlayerGame.Player.cityModel.StartCityModule();
        PlayerGame.Player.cityData.CityPopupPanelNeedSkip = true;
        int power = friends[0].m_Power;
        PlayerGame.Player.cityModel.OnClickInstanceResearch(
            PlayerGame.Player.cityData.GetResearchDataListByType(EMResearchType.Military)
                .Last(research => !research.m_Islocked));
        _game.Online.WaitUntil(() => friends[0].m_Power > power);
        SameAsServer();
    }

    [Fact]
    public void Making_an_item_with_all_its_parts_costs_what_the_screen_says()
    {
        // Who lacks all that can be made has to make it on the way.
        HashSet<int> makeable = [.. ConfigDataMgr.Instance.EquipCompoundConfigs.Value!.Keys];
        _game.Online.Server.Edit(game => game.Save.Items.RemoveAll(held => makeable.Contains(held.configId)));
        _game.Online.Send<GetItemListReply>(new ClientMessage { getItemList = new() });
        EquipmentData item = makeable.Select(id => new EquipmentData(-1, id, 3, ConfigDataMgr.Instance))
            .First(item => item is { CanCompose: false, CanQuickCompose: true });
        var anvil = Develop.UI_EquipmentCompose.CreateInstance();
        anvil.Open(Owned.GetHeroData().Keys.First(), item);
        long coins = PlayerContext.UserBase.Coin;
        _game.DoAndWaitFor(DevelopEvents.EquipmentComposed, () => anvil.m_BtnQuickCompose.Click());
        Assert.Contains($"]{coins - PlayerContext.UserBase.Coin}[", anvil.m_Price.Text);
        Assert.Equal(3, PlayerGame.Player.GetItemNumByConfigID(item.m_EquipmentID));
    }

    [Fact]
    public void Screens_hear_of_skills_and_draugs_when_the_hero_is_stronger_already()
    {
        HeroDevelopData hero = Owned.GetHeroData().Values.First();
        HeroSkillData skill = hero.m_SkillList.First(skill => skill.m_UnlockState && skill.m_UpPropList.Count > 0);
        var heard = new List<int> { hero.m_Power };
        EventManager.AddListenerT(EMDevelopEventType.OnUpdateHero_SkillLevel, () => heard.Add(hero.m_Power));
        EventManager.AddListenerT(EMDevelopEventType.OnUpdateHero_DraugLevelUp, () => heard.Add(hero.m_Power));
        _game.DoAndWaitFor(DevelopEvents.SkillPointsChanged, Model.GetSKillPoint);
        _game.DoAndWaitFor(DevelopEvents.SkillPointsChanged, () => Model.HeroSkillLevelUp(hero.m_Uid, skill.m_SkillID));
        _game.DoAndWaitFor(
            EMDevelopEventType.OnUpdateHero_DraugAddExp, () => Model.AddDraugExp(hero.m_Uid, 0, Stacks(Essence, 1)));
        Assert.Equal(3, heard.Distinct().Count());
        Assert.Equal(heard.Order(), heard);
    }

    [Fact]
    public void Growth_passes_from_one_hero_to_another()
    {
        HeroDevelopData giver = Owned.GetHeroData().Values.First(), receiver = Owned.GetHeroData().Values.Last();
        Grow(giver, quality: 2);
        _game.DoAndWaitFor(DevelopEvents.HeroImproved, () => Model.AddHeroExp(giver.m_Uid, Stacks(1102, 1)));
        int level = giver.m_Level;
        HeroDevelopData[] both = [giver, receiver];
        foreach (HeroDevelopData hero in both)
            _game.DoAndWaitFor(
                DevelopEvents.EquipmentComposed, () => Model.OnQuickComposeEquipment(hero.m_Uid, hero.m_EquipmentList[0]));
        _game.Online.Server.Edit(game => game.GiveItem(SmallEssence, 7));
        _game.Online.Send<GetItemListReply>(new ClientMessage { getItemList = new() });
        (int, int, int) before = Held();
        _game.DoAndWaitFor(
            EMDevelopEventType.OnUpdateHero_DraugAddExp, () => Model.AddDraugExp(giver.m_Uid, 0, Stacks(SmallEssence, 7)));
        foreach (HeroDevelopData hero in both)
            _game.DoAndWaitFor(DevelopEvents.EquipmentPutOn, () => Model.OnEquipEquipment(hero.m_Uid, hero.m_EquipmentList[0]));
        Assert.NotEqual(before, Held());

        LocalizationManager.Instance.Init();
        int diamonds = PlayerContext.UserBase.Diamond;
        string asked = "";
        _game.DoAndWaitFor(DevelopEvents.GrowthInherited, () =>
        {
            Model.OnClickExtend(1, receiver, giver);
            var question = (UIIntentCustom)UIManager.Instance.GetTaskBaseByName(ComDef.PopUpPanel)!.Intent!;
            PopUpPanelParams shown = question.GetClassParam<PopUpPanelParams>("params")!;
            asked = shown.GetCurrentMsg?.Invoke() ?? shown.Msg!;
            shown.OkAction!();
        });

        Assert.Contains($"{diamonds - PlayerContext.UserBase.Diamond} diamonds", asked);
        Assert.Equal((2, level, 0, 1), (receiver.m_Quality, receiver.m_Level, giver.m_Quality, giver.m_Level));
        Assert.Equal(before, Held());
        SameAsServer();

        (int, int, int) Held() => (
            (int)PlayerContext.UserBase.Coin, PlayerGame.Player.AllItems.Sum(item => item.Count * item.Config.DraugExp),
            PlayerGame.Player.AllItems.Where(item => item.Config.Type == (int)ItemBase.ItemType.Equip).Sum(item => item.Count));
    }

    [Fact]
    public void Fragments_call_a_hero_and_add_stars()
    {
        NotOwnedHeroData missing = Owned.GetNotOwnedHeroData().Values.First(hero => hero.m_CanCompose);
        _game.DoAndWaitFor(DevelopEvents.HeroComposed, () => Model.OnHeroCompose(missing));
        Assert.True(Owned.GetHero4RoleId(missing.m_Config.RoleID, out HeroDevelopData? hero));
        Assert.True(hero.m_IsNew);

        int stars = hero.m_Stars;
        _game.DoAndWaitFor(
            DevelopEvents.HeroImproved, () => Model.OnExchangeFragment(hero.m_Uid, hero.StarUpFragmentNeeds, needStarUp: true));
        Assert.Equal(stars + 1, hero.m_Stars);
        SameAsServer();
    }

    [Fact]
    public void A_soldier_takes_in_others_but_none_from_a_team()
    {
        SoldierDevelopData[] same = [.. Owned.GetSoldierData().Values.GroupBy(soldier => soldier.m_SoldierID).First()];
        SoldierDevelopData inTeam = Owned.GetSoldierData().Values.First(soldier => soldier.m_FormationList.Count > 0);
        SoldierDevelopData free = same.First(soldier => soldier != inTeam && soldier.m_FormationList.Count == 0);
        SoldierDevelopData target = same.First(soldier => soldier != free);

        Model.AddSoldierExp(free.m_Uid, [inTeam.m_Uid]);
        _game.Online.Send<GetItemListReply>(new ClientMessage { getItemList = new() });
        Assert.True(Owned.GetSoldier(inTeam.m_Uid, out _));

        _game.DoAndWaitFor(DevelopEvents.SoldierImproved, () => Model.SoldierUpStar(target.m_Uid, [free.m_Uid]));
        Assert.Equal(2, target.m_Stars);
        Assert.False(Owned.GetSoldier(free.m_Uid, out _));

        int other = Owned.GetOtherSoldierListWithoutInTeam(target.m_Uid)[0].m_Uid;
        _game.DoAndWaitFor(DevelopEvents.SoldierImproved, () => Model.AddSoldierExp(target.m_Uid, [other]));
        Assert.True(target.m_Exp > 0);
        SameAsServer();
    }

    [Fact]
    public void A_soldier_gains_an_amount_and_a_rate_of_one_attribute()
    {
        SoldierDevelopData target = Owned.GetSoldierData().Values.First(soldier =>
            CityUtil.GetIntIntFloat(soldier.m_SoldierListConfig.UpAttribute).TrueForAll(gain => gain.m_Key1 == (int)FightPropertyType.Life));
        var gains = new List<string>();
        EventManager.AddListenerT(
            DevelopEvents.SoldierImproved, growth => gains.AddRange(growth.Gains.Select(gain => gain.m_Value)));
        int[] others = [.. Owned.GetOtherSoldierListWithoutInTeam(target.m_Uid).Take(3).Select(soldier => soldier.m_Uid)];
        _game.DoAndWaitFor(DevelopEvents.SoldierImproved, () => Model.AddSoldierExp(target.m_Uid, [.. others]));
        Assert.Matches(@"^\+\d+\.\d\d% \+\d+$", Assert.Single(gains));
    }

    protected virtual void Prepare(GameSession game)
    {
        game.Give(CURRENCY_TYPE.CURRENCY_TYPE_MONEY, 10_000_000);
        game.Give(CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND, 10_000);
        game.Give(CURRENCY_TYPE.CURRENCY_TYPE_RINSE_POINTS, 10_000);
        foreach (ItemListConfig item in game.Config.ItemListConfigs.Value!.Values)
        {
            if (item.ItemID is Book or Essence or 1004 || (ItemBase.ItemType)item.Type is ItemBase.ItemType.EquipPart or ItemBase.ItemType.HeroPart)
                game.GiveItem(item.ItemID, 500);
        }
    }

    private static Dictionary<int, int> Stacks(int itemId, int count) =>
        new() { [PlayerGame.Player.GetItemByConfigID(itemId)!.InstanceId] = count };

    private void Grow(HeroDevelopData hero, int quality)
    {
        while (hero.m_Quality < quality)
        {
            _game.DoAndWaitFor(DevelopEvents.HeroImproved, () => Model.AddHeroExp(hero.m_Uid, Stacks(Book, 20)));
            _game.DoAndWaitFor(DevelopEvents.HeroImproved, () => Model.FastHeroUpQuality(hero.m_Uid));
        }
    }

    /// <summary>Builds each hero and soldier anew from what the server knows, and compares.</summary>
    private void SameAsServer()
    {
        string[] here = [.. Owned.GetHeroData().Values.Select(Describe)];
        GetHeroListReply heroes = _game.Online.Send<GetHeroListReply>(new ClientMessage { getHeroList = new() });
        Assert.Equal(heroes.hero.Select(hero => Describe(new HeroDevelopData(hero, HeroOwner.Player))), here);
        GetWarriorListReply soldiers = _game.Online.Send<GetWarriorListReply>(new ClientMessage { getWarriorList = new() });
        Assert.Equal(
            soldiers.warrior.Select(soldier => Describe(new SoldierDevelopData(soldier, ConfigDataMgr.Instance))).Order(),
            Owned.GetSoldierData().Values.Select(Describe).Order());
    }

    private static string Describe(HeroDevelopData hero) =>
        $"{hero.m_RoleID} Q{hero.m_Quality} L{hero.m_Level} E{hero.m_Exp} S{hero.m_Stars} P{hero.m_Power} "
        + string.Join(',', hero.m_SkillList.Select(skill => skill.m_Level)) + " "
        + string.Join(',', hero.m_HeroDraugList.Select(draug => (draug.m_DraugID, draug.m_Level, draug.m_CurrLvExp, draug.m_UnlockState))) + " "
        + string.Join(',', hero.m_EquipmentList.Select(slot => slot.m_Equiped));

    private static string Describe(SoldierDevelopData soldier) =>
        $"{soldier.m_Uid} {soldier.m_SoldierID} L{soldier.m_Level} E{soldier.m_Exp} S{soldier.m_Stars}";
}

/// <summary>The same on a server that tells all heroes and soldiers anew with each answer.</summary>
[Collection("Game")]
public sealed class ImprovementWithUpdatesTests : ImprovementTests
{
    protected override void Prepare(GameSession game)
    {
        base.Prepare(game);
        game.Rules!.AfterRequests(session =>
        {
            session.Envelope.updateHeroReply = new() { result = RESULT.RESULT_SUCCESS };
            session.Envelope.updateHeroReply.heroList.AddRange(session.Save.Heroes);
            session.Envelope.updateWarriorReply = new() { result = RESULT.RESULT_SUCCESS };
            session.Envelope.updateWarriorReply.warriorList.AddRange(session.Save.Soldiers);
        });
    }
}
