using VelkGame.UI;

namespace VelkGame.Desktop;

/// <summary>Lists the stops of a tour of all screens, for the commands "look --all" and "bench".</summary>
internal static class ScreenTour
{
    /// <summary>
    /// Tour stops that take more than opening a screen. Each line begins with the name of the screen that's shown. If the tour
    /// gets there from another screen, the name of that screen is next. Parameters and taps follow. The tour takes a picture at
    /// each semicolon and at the end of the line. Indented lines continue the line above.
    /// </summary>
    private const string StopList = """
        Activityies ; --tap 218,150 ; --tap 350,150 ; --tap 480,150 ; --tap 610,150
        Activityies --param Open=1
        AllianceInfoUI AllianceSettingUI --tap 560,115 --wait 1 --tap 300,350 --wait 2
        AllianceUI ; --tap 560,115 --wait 2
        ArenaGradeUp --wait 4
        ArenaUI ; --tap Find --wait 3
        BackPackUI ; --tap Btn_Item ; --tap Btn_Equip ; --tap Btn_Res ; --tap Btn_Other ; --tap Btn_All --tap ItemList/0/Item1
        BuildingInfoUITask --param Open=building:1
        BuildingInfoUITask --param Open=building:11
        BuildingLvUpPopUITask --param building=building:10
        CardTipsUITask --param card=card:2004
        CardTipsUITask --param card=card:104001101
        ChatUI ; --tap Btn_alliance
        CopyNodeListUITask DailyCopyUITask --wait 1 --tap Gate1 --wait 2
        CreateBuildingUITask --param ChooseArea=plot:0 ; --tap btnFarmBuild
        DevelopEquipmentUITask HeroInfoUITask --param HasHero=hero:2004 --tap Equipment ; --tap BtnCompose
        DevelopEquipmentUITask DevelopUITask --tap HeroList/12 --tap Equipment_6
        DevelopUITask ; --tap BtnSoldier
        DraugInfoUITask HeroInfoUITask --param HasHero=hero:2004 --tap BtnDraug --tap DraugListPanel/BtnInfo
        DraugLvUpUITask DevelopUITask --tap HeroList/12 --tap BtnDraug --tap DraugListPanel/BtnLevelUpAlone
        DraugRinseUITask DevelopUITask --tap HeroList/12 --tap BtnDraug --tap DraugList/1 --tap DraugListPanel/BtnRinse
        FastLvUpUITask HeroLvUpUITask --param LvUp=hero:2004 --tap BtnFastUse
        FightLog ArenaUI --tap 110,800 --wait 1
        FightUITask PVEUITask --param dungeonId=201010001 --tap NodeList/1/GoBtn --tap 560,1260 --wait 6 ; --tap 45,45
            ; --tap Close --tap 635,45 ; --tap 375,1200 --tap AutoBtn --wait 40 ; --tap 610,605
        FightUITask PVEUITask --param dungeonId=201010001 --tap NodeList/0/GoBtn --tap 560,1260 --wait 6
        FormationUITask ; --tap FormationManageBtn
        FormationUITask --tap 250,250
        FormationUITask --tap 250,350
        FragmentExchangeUITask --param Exchange=hero:2004
        FunctionalMissionsUI ; --tap Btn_AchievementMissions ; --tap Btn_AllianceMissions
        GetItemUITask --param Open=goods:1101 --param Need=3
        HelpPanel --param BoxName=PrefabText286 --param msg=PrefabText808
        HeroDescUITask --param HasHero=hero:2004
        GuidePopTip --param param=lesson:1 --wait 2
        GuideUI --param param=lesson:-1 --wait 2
        HeroExtendUITask --param Hero=card:2013 ; --tap FromHeroItem/BtnChoose
        HeroInfoUITask --param HasHero=hero:2004 ; --tap BtnSkill ; --tap BtnRiseStar ; --tap BtnDraug
        HeroInfoUITask --param HasHero=hero:2010 --tap 260,1275
        HeroInfoUITask DevelopUITask --tap HeroList/12
        HeroLvUpUITask --param LvUp=hero:2004
        ItemOperateUI --param nowitem=item:1101
        ItemTipUI --param configId=1101
        LuckyObtainTipsUITask --param card=drawn:2001
        LuckyObtainTipsUITask --param card=drawn:104001101
        LuckyPreUITask LuckyUITask --tap LuckyItemList/2 --tap PreViewBtn ; --tap Btn2
        LuckyUITask ; --tap LuckyItemList/0 ; --tap BuyBtn1 --wait 3
        LuckyUITask --tap LuckyItemList/2 --tap 555,1145 --tap 516,720 --wait 9 ; --tap 375,1208 --wait 14
        MailBoxUI ; --tap ListScro/0/MailBtn
        NodeDetailPanel PVEUITask --param dungeonId=201010001 --tap NodeList/0/GoBtn
        NodeListPanel PVEUITask --param dungeonId=201010001
        ObtainingItems --param list=gains:1101
        PlayerSettingUI ; --tap Select ; --tap closeButton --tap Language ; --tap BtnBack --tap Accounts
        PlayerSettingUI --tap CloseButton --tap Btn_Set
        PlayerSettingUI --tap Btn_PlayerMessage --tap ExchangeCode ; --tap closeButton --tap Invite
        PlotDialogue --param param=talk:2 --wait 2
        PlayerUpgradeUITask --param PlayerName=Jarl --param BeforeLevel=9 --param AfterLevel=10
        PopUpPanel --param params=box:PrefabText1263
        PopUpPanelWithSkipUITask --param params=box:PrefabText1263
        QualityStarSuccUITask --param HeroQualityUp=card:2004
        QualityStarSuccUITask --param HeroStarUp=card:2004
        PlayerInfoUI ChatUI --tap 84,1145 --wait 2
        PveLoseUITask --wait 4
        PveWinUITask --wait 4
        PvpLoseUITask --wait 4
        PvpWinUITask --wait 4
        RankRewardUITask ; --tap 540,235
        RankUITask ; --tap LocalBtn ; --tap AllianceBtn
        RankUITask --tap 585,403 --wait 2
        RelationUITask --param Relation=hero:2004
        ResearchUITask ; --tap togDevelop ; --tap 260,1175
        RookieActivityUI ; --tap 375,785 ; --tap 600,785 ; --tap 432,110
        SceneDialogue --param param=talk:1 --wait 4
        ShopBuyItemUI ShopUITask --tap ShopList/0/Btn_Shop
        ShopUITask ; --tap ArenaBtn ; --tap AllianceBtn ; --tap VIPBtn ; --tap Gems
        SkillInfoUITask HeroInfoUITask --param HasHero=hero:2004 --tap BtnSkill --tap SkillList/0/SkillCell
        SoldierFastLvUpUITask --param LvUp=soldier:104001101
        SoldierInfoUITask --param HasSoldier=soldier:104001101 ; --tap BtnRiseStar
        SoldierLvUpUITask --param LvUp=soldier:104001101
        SoldierStarUpUITask --param StarUp=soldier:104001101
        SpeedUpUITask TrainingUITask --param Open=EMBuildingType.SoldierTrainingCamp
            --tap TrainingItemContent/0/Train --tap btnTrainConfirm --tap ItemSpeedUp
        SweepAway PVEUITask --param dungeonId=201010001 --tap NodeList/1/GoBtn --tap Clean ; --tap Single --wait 3
        SweepTip PVEUITask --param dungeonId=201010001 --tap NodeList/1/GoBtn --tap Clean
        TipsPanel --param word=PrefabText1263
        TitanLoseUITask --wait 4
        TitanWinUITask --wait 4
        TrainingUITask --param Open=EMBuildingType.HeroTrainingCamp ; --tap TrainingItemContent/0/Train
        TrainingUITask --param Open=EMBuildingType.SoldierTrainingCamp
        UpgradeBuildingUITask --param Open=building:1
        UpgradeBuildingUITask --param Open=building:11
        VIPUITask --param ExpShop=1
        """;

    /// <summary>Screens that the tour leaves out, because they have no content of their own.</summary>
    private static readonly HashSet<string> skippedScreens =
    [
        ComDef.SwitchCloudUITask, ComDef.ResourceLab, ComDef.LogoMaskUITask, ComDef.GuideEmptyUITask, ComDef.GuideTest,
        ComDef.UpdatePatchUI,
    ];

    private static readonly ILookup<string, string[]> stopsByScreen =
        StopList.Replace("\n    ", " ").Split('\n').Select(line => line.Split(' '))
            .ToLookup(words => words[0], words => words[1..]);

    /// <summary>
    /// Returns whether all these screens exist. If not, prints the first unknown name and the names of all screens.
    /// </summary>
    public static bool CheckScreenNames(string[] screens)
    {
        string? unknown = screens.FirstOrDefault(screen => ScreenAttribute.FindClass(screen) == null);
        if (unknown == null) return true;

        IEnumerable<string> names = ScreenAttribute.All.Select(screen => screen.Name).Order();
        Console.Error.WriteLine($"There is no screen {unknown}. Screens: {string.Join(' ', names)}");
        return false;
    }

    /// <summary>Returns the steps for each stop at the given screens, or at all screens if the array is empty.</summary>
    public static IEnumerable<List<(string Name, string Value)>> GetStops(string[] screens)
    {
        if (screens.Length == 0) screens = [.. ScreenAttribute.All.Select(screen => screen.Name).Except(skippedScreens).Order()];
        foreach (string screen in screens)
        {
            // If the list has no stops for a screen, the tour only opens the screen.
            IEnumerable<string[]> stops = stopsByScreen.Contains(screen) ? stopsByScreen[screen] : [[]];
            int pictureCount = 0;
            foreach (string[] stop in stops)
            {
                List<(string Name, string Value)> steps = ParseStop(screen, stop, firstPicture: pictureCount + 1);
                pictureCount += steps.Count(step => step.Name == "--out");
                yield return steps;
            }
        }
    }

    /// <summary>
    /// Converts a line of the stop list into steps. They open a screen, do what the line says, and take a picture at each
    /// semicolon and at the end.
    /// </summary>
    /// <param name="words">The words of the line after the screen's name.</param>
    private static List<(string Name, string Value)> ParseStop(string screen, string[] words, int firstPicture)
    {
        var remaining = new Queue<string>(words);
        // The first word can be the name of another screen. Options begin with a hyphen instead of a letter.
        bool startsElsewhere = words.Length > 0 && char.IsLetter(words[0][0]);
        string firstScreen = startsElsewhere ? remaining.Dequeue() : screen;

        List<(string Name, string Value)> steps = [("", firstScreen)];
        int picture = firstPicture;
        while (remaining.TryDequeue(out string? word))
        {
            if (word == ";")
            {
                steps.Add(("--out", $"{screen}-{picture}"));
                picture++;
            }
            else
            {
                steps.Add((word, remaining.Dequeue()));
            }
        }
        steps.Add(("--out", $"{screen}-{picture}"));
        return steps;
    }
}
