using Common;

namespace VelkGame;

// Starts fights, and provides data about the player's current or last fight.
public static partial class FightUtilClient
{
    extension(FightUtil)
    {
        public static FightSession Session => PlayerContext.Instance.fightSession;
        public static FightControllerBase FightContr => FightUtil.Session.Controller;

        public static int chapterId => FightUtil.Session.Setup.ChapterId;
        public static int dungeonId => FightUtil.Session.Setup.DungeonId;
        public static int nodeId => FightUtil.Session.Setup.NodeId;

        public static int serverDifficulty
        {
            get => FightUtil.Session.serverDifficulty;
            set => FightUtil.Session.serverDifficulty = value;
        }

        public static int fightStart { get => FightUtil.Session.fightStart; set => FightUtil.Session.fightStart = value; }

        /// <summary>Damage that the player's side dealt in the last fight.</summary>
        public static float GetMyAllHurtValue =>
            FightUtil.Session.Model.allStatisticsData.Find(row => row.camp == Role.Camp.Red)?.allHurtValue ?? 0;

        /// <summary>Returns the damage that each part of a Titan took in the last fight.</summary>
        public static List<AllianceTitan> GetAllTiTanHurtList() =>
        [
            .. FightUtil.Session.Model.allStatisticsData.Where(row => row.camp == Role.Camp.Black)
                .Select(row => new AllianceTitan { titanId = row.m_Uid, titanHp = (int)row.bear }),
        ];

        /// <summary>Opens the fight screen and starts a fight, unless another one is running.</summary>
        public static void EnterFight(FightSetup setup)
        {
            if (FightUtil.Session.isInFight)
            {
                Debug.LogWarning($"已经在战斗场景了 {FightUtil.Session.currFightSource}");
                return;
            }

            FightUtil.Session.StartFight(setup);
            bool isOpen = OpenFightScreen();
            if (!isOpen) FightUtil.Session.End();
        }

        /// <summary>Handles the server's confirmation of a result, before the result screen opens.</summary>
        /// <returns>False if the result screen mustn't open, because the player is already in another fight.</returns>
        public static bool FightCopyOver(bool isSuccess) => FightUtil.FightContr.CopyOver(isSuccess);

        /// <summary>Creates the fighters for the heroes of a team.</summary>
        public static List<FighterData> CreateHeroes(FormationData team, IReadOnlyList<int>? entryBuffs = null)
        {
            DevelopDataMgr owned = PlayerContext.Instance.m_DevelopData;
            List<HeroDevelopData> helpers = team.Helpers;

            List<FighterData> heroes = [];
            for (int slot = 0; slot < FormationData.SlotCount; slot++)
            {
                if (!owned.GetHero(team.heroList[slot], out HeroDevelopData? hero)) continue;

                owned.GetSoldier(team.soldierList[slot], out SoldierDevelopData? soldier);
                heroes.Add(ConfigDataMgr.Instance.Fighters.CreateFromHero(
                    hero, slot, team.preData, soldier, entryBuffs, helpers));
            }
            return heroes;
        }
    }

    private static bool OpenFightScreen()
    {
        if (ScreenAttribute.FindClass(ComDef.FightUITask) is not { } screen) return false;

        var intent = new UIIntent(ComDef.FightUITask, screen, "Show");
        return UIManager.Instance.StartUITask(intent, pushIntentToStack: true) is not null;
    }
}
