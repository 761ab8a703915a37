/*
 * Gathers everything the server can send into one envelope, with one nullable property per kind of
 * content. A receiver finds out what arrived by checking which properties are not null; there is
 * no separate type code, and nothing in the class stops several from being set at once. Small
 * header values such as the time and versions use the lowest numbers, followed by the accompanying
 * changes and then the replies, grouped in blocks of numbers by subject. ErrorInfo travels beside
 * the replies and is independent of the result inside each of them.
 */
namespace Server;

/// <summary>
/// A message from the server. A reply has the same field number as its request. Fields 80 to 83 contain changes to items,
/// currencies, missions and the player, which can accompany any reply.
/// </summary>
public sealed class ServerMessage : Record
{
    /// <summary>
    /// An int cannot show that it is missing: 0 is also what the property holds before anything is
    /// set. The nullable objects below do not have this ambiguity, because null means absent.
    /// </summary>
    [Field(1, ZigZag)] public int serverTime { get; set; }
    /// <summary>
    /// Separate from the result field of a reply. A message can have this set while its reply
    /// properties are all null, so check it even when no reply was found.
    /// </summary>
    [Field(2)] public ErrorInfo? errorInfo { get; set; }
    [Field(3)] public string version { get; set; } = "";
    [Field(4)] public string resVer { get; set; } = "";
    /// <summary>
    /// An int and not a bool, so callers must compare it with a number. With ZigZag, a value of 1
    /// is stored as 2; dropping the flag on one side only would change what the other side reads.
    /// </summary>
    [Field(5, ZigZag)] public int needForceUpdate { get; set; }
    [Field(6)] public string serverTimeZone { get; set; } = "";
    /// <summary>
    /// A reply with a number far below the other replies, which start at 101. Code that picks out
    /// replies by a number range has to include 7 as well.
    /// </summary>
    [Field(7)] public DeviceInfoReply? deviceInfoReply { get; set; }
    /// <summary>
    /// This and the next three properties can be set together with a reply, so handle them in
    /// addition to it and not as an alternative. Stopping at the first property that is not null
    /// could lose these changes.
    /// </summary>
    [Field(80)] public UpdateItemReply? updateItemReply { get; set; }
    [Field(81)] public UpdateCurrencyReply? updateCurrencyReply { get; set; }
    [Field(82)] public UpdateMissionReply? updateMissionReply { get; set; }
    [Field(83)] public UpdatePlayerReply? updatePlayerReply { get; set; }
    /// <summary>
    /// Sits at 100, directly before the login reply, but its type is not named as a reply. Do not
    /// assume that everything from 100 upwards answers a request.
    /// </summary>
    [Field(100)] public Notification? notification { get; set; }
    [Field(101)] public LoginReply? loginReply { get; set; }
    /// <summary>
    /// The property has the same capitalised name as its type, while its neighbours start in lower
    /// case. C# names are case-sensitive, so a lookup by name must use the capital S.
    /// </summary>
    [Field(102)] public Server.SystemNoticeReply? SystemNoticeReply { get; set; }
    /// <summary>
    /// Start of the player block, 201 to 213. This property and getPlayerInfoReply at 209 have
    /// similar names but different types with different field layouts, so one cannot stand in for
    /// the other.
    /// </summary>
    [Field(201)] public PlayerInfoReply? playerInfoReply { get; set; }
    [Field(202)] public SetNicknameReply? setNicknameReply { get; set; }
    [Field(203)] public SetAvatarReply? setAvatarReply { get; set; }
    [Field(204)] public SetNationalFlagReply? setNationalFlagReply { get; set; }
    [Field(205)] public SetAvatarFrameReply? setAvatarFrameReply { get; set; }
    [Field(206)] public SetLanguageReply? setLanguageReply { get; set; }
    [Field(207)] public BuySkillPointReply? buySkillPointReply { get; set; }
    [Field(208)] public GetVigorPointReply? getVigorPointReply { get; set; }
    [Field(209)] public GetPlayerInfoReply? getPlayerInfoReply { get; set; }
    [Field(210)] public GetFirstPayRewardReply? getFirstPayRewardReply { get; set; }
    [Field(211)] public EasyBuyReply? easyBuyReply { get; set; }
    [Field(212)] public EasyBuyInfoReply? easyBuyInfoReply { get; set; }
    [Field(213)] public SetNewbieHelpReply? setNewbieHelpReply { get; set; }
    /// <summary>
    /// Building replies run from 300 to 325, with 307 to 309 not used here. Gaps do no harm, since
    /// a field is found by its number and not by its position; renumbering to close one would break
    /// the match with the request.
    /// </summary>
    [Field(300)] public GetPlayerBuildingsReply? getPlayerBuildingsReply { get; set; }
    [Field(301)] public GetPlayerBuildingInfoReply? getPlayerBuildingInfoReply { get; set; }
    [Field(302)] public SetPlayerBuildingCreateReply? setPlayerBuildingCreateReply { get; set; }
    [Field(303)] public SetPlayerBuildingUpdateReply? setPlayerBuildingUpdateReply { get; set; }
    [Field(304)] public SetPlayerBuildingRemoveReply? setPlayerBuildingRemoveReply { get; set; }
    [Field(305)] public GetPlayerBuildingRewardReply? getPlayerBuildingRewardReply { get; set; }
    [Field(306)] public SetPlayerBuildingWorkReply? setPlayerBuildingWorkReply { get; set; }
    [Field(310)] public SetUpSpeedBuildingUpdateReply? setUpSpeedBuildingUpdateReply { get; set; }
    [Field(311)] public SetUnLockBuildingQueueReply? setUnLockBuildingQueueReply { get; set; }
    [Field(312)] public GetBuildingQueueReply? getBuildingQueueReply { get; set; }
    [Field(313)] public GetBuildingMarketReply? getBuildingMarketReply { get; set; }
    [Field(314)] public SetBuildingMarketReply? setBuildingMarketReply { get; set; }
    [Field(315)] public SetUpSpeedBuildingWorkReply? setUpSpeedBuildingWorkReply { get; set; }
    [Field(316)] public CancelBuildingRemoveReply? cancelBuildingRemoveReply { get; set; }
    [Field(317)] public CancelBuildingUpdateReply? cancelBuildingUpdateReply { get; set; }
    [Field(318)] public CancelBuildingWorkReply? cancelBuildingWorkReply { get; set; }
    [Field(319)] public GetBuildingAcademyReply? getBuildingAcademyReply { get; set; }
    [Field(320)] public SetBuildingAcademyReply? setBuildingAcademyReply { get; set; }
    [Field(321)] public SetUpSpeedBuildingAcademyReply? setUpSpeedBuildingAcademyReply { get; set; }
    [Field(322)] public CancelBuildingAcademyReply? cancelBuildingAcademyReply { get; set; }
    [Field(323)] public SetBuildingPowerReply? setBuildingPowerReply { get; set; }
    [Field(324)] public MoveBuildingBaseReply? moveBuildingBaseReply { get; set; }
    /// <summary>
    /// Differs from getBuildingAcademyReply at 302 by three letters only. They are separate types
    /// and separate properties, so check the number when editing either.
    /// </summary>
    [Field(325)] public GetBuildingAcademyingReply? getBuildingAcademyingReply { get; set; }
    /// <summary>
    /// Scene dungeon replies take 400 to 413, and a second group begins at 420. Dividing the number
    /// by 100 gives 4 for both, so the hundreds alone do not tell these groups apart.
    /// </summary>
    [Field(400)] public GetPlayerSceneChapterReply? getPlayerSceneChapterReply { get; set; }
    [Field(401)] public GetPlayerSceneDungeonReply? getPlayerSceneDungeonReply { get; set; }
    [Field(402)] public GetPlayerSceneDungeonContentReply? getPlayerSceneDungeonContentReply { get; set; }
    [Field(403)] public GetPlayerSceneChapterRewardReply? getPlayerSceneChapterRewardReply { get; set; }
    [Field(404)] public GetPlayerSceneDungeonRewardReply? getPlayerSceneDungeonRewardReply { get; set; }
    [Field(405)] public GetPlayerSceneDungeonNodeRewardReply? getPlayerSceneDungeonNodeRewardReply { get; set; }
    [Field(406)] public ResetPlayerSceneDungeonContentReply? resetPlayerSceneDungeonContentReply { get; set; }
    [Field(407)] public GetSceneDungeonBattleRewardReply? getSceneDungeonBattleRewardReply { get; set; }
    [Field(408)] public GetSceneDungeonResourceRewardReply? getSceneDungeonResourceRewardReply { get; set; }
    [Field(409)] public GetSceneDungeonRandomRewardReply? getSceneDungeonRandomRewardReply { get; set; }
    [Field(410)] public GetSceneDungeonItemBoxReply? getSceneDungeonItemBoxReply { get; set; }
    [Field(411)] public GetSceneDungeonBuffBoxReply? getSceneDungeonBuffBoxReply { get; set; }
    [Field(412)] public GetSceneDungeonItemBoxRewardReply? getSceneDungeonItemBoxRewardReply { get; set; }
    [Field(413)] public GetSceneDungeonBuffBoxRewardReply? getSceneDungeonBuffBoxRewardReply { get; set; }
    [Field(420)] public GetPveChapterReply? getPveChapterReply { get; set; }
    [Field(421)] public GetPveDungeonReply? getPveDungeonReply { get; set; }
    [Field(422)] public GetPveDungeonNodeReply? getPveDungeonNodeReply { get; set; }
    [Field(423)] public GetPveStarRewardReply? getPveStarRewardReply { get; set; }
    [Field(424)] public GetPveBattleRewardReply? getPveBattleRewardReply { get; set; }
    [Field(425)] public GetPveNodeRewardReply? getPveNodeRewardReply { get; set; }
    [Field(426)] public GetPveFastRewardReply? getPveFastRewardReply { get; set; }
    [Field(427)] public GetBattleSeedReply? getBattleSeedReply { get; set; }
    [Field(428)] public GetPveLastLogReply? getPveLastLogReply { get; set; }
    [Field(429)] public SetPveDungeonNodeResetReply? setPveDungeonNodeResetReply { get; set; }
    /// <summary>
    /// Independent of getPveBattleRewardReply at 424. Each has its own type, so a handler for one
    /// does not see the other, and null in one says nothing about the other.
    /// </summary>
    [Field(430)] public GetPveBattleRewardforNewReply? getPveBattleRewardforNewReply { get; set; }
    /// <summary>
    /// The daily dungeon replies begin at 451, still within the four hundreds, and make up the
    /// third group there after 400 and 420.
    /// </summary>
    [Field(451)] public GetDailyDungeonReply? getDailyDungeonReply { get; set; }
    [Field(452)] public GetDailyDungeonNodeReply? getDailyDungeonNodeReply { get; set; }
    [Field(453)] public GetDailyBattleRewardReply? getDailyBattleRewardReply { get; set; }
    [Field(501)] public GetHeroListReply? getHeroListReply { get; set; }
    [Field(502)] public SetHeroBattleReply? setHeroBattleReply { get; set; }
    [Field(503)] public GetHeroReply? getHeroReply { get; set; }
    [Field(504)] public SetHeroEquipReply? setHeroEquipReply { get; set; }
    [Field(505)] public SetHeroEquipMergeReply? setHeroEquipMergeReply { get; set; }
    [Field(506)] public SetHeroQualityUpReply? setHeroQualityUpReply { get; set; }
    [Field(507)] public SetHeroLevelUpReply? setHeroLevelUpReply { get; set; }
    [Field(508)] public SetHeroStarUpReply? setHeroStarUpReply { get; set; }
    [Field(509)] public SetHeroMergeReply? setHeroMergeReply { get; set; }
    [Field(510)] public SetHeroFragmentReply? setHeroFragmentReply { get; set; }
    [Field(511)] public SetHeroDraugReply? setHeroDraugReply { get; set; }
    [Field(512)] public SetHeroDraugUpReply? setHeroDraugUpReply { get; set; }
    [Field(513)] public SetHeroDraugRinseReply? setHeroDraugRinseReply { get; set; }
    [Field(514)] public SetHeroSkillUpReply? setHeroSkillUpReply { get; set; }
    [Field(515)] public SetHeroDraugRinseSaveReply? setHeroDraugRinseSaveReply { get; set; }
    /// <summary>
    /// An update that lies outside 80 to 83. Code that goes through just those four accompanying
    /// changes will not meet this one, so it needs its own handling; the same holds for
    /// updateWarriorReply at 705.
    /// </summary>
    [Field(516)] public UpdateHeroReply? updateHeroReply { get; set; }
    [Field(517)] public GetHeroSkillCdInfoReply? getHeroSkillCdInfoReply { get; set; }
    [Field(518)] public SetHeroAutoQualityUpReply? setHeroAutoQualityUpReply { get; set; }
    /// <summary>
    /// The type is SetHeroExtendReply, not SetHeroExtend. The latter holds two hero ids, has no
    /// result and does not implement IReply.
    /// </summary>
    [Field(519)] public SetHeroExtendReply? setHeroExtendReply { get; set; }
    /// <summary>
    /// The three item replies do not name their contents alike: this one has its ItemManager in
    /// item, while useItemReply and sellItemReply have theirs in itemManager. In useItemReply, item
    /// is a list of rewards instead.
    /// </summary>
    [Field(601)] public GetItemListReply? getItemListReply { get; set; }
    [Field(602)] public UseItemReply? useItemReply { get; set; }
    [Field(603)] public SellItemReply? sellItemReply { get; set; }
    [Field(701)] public GetWarriorReply? getWarriorReply { get; set; }
    [Field(702)] public GetWarriorListReply? getWarriorListReply { get; set; }
    [Field(703)] public SetWarriorLevelUpReply? setWarriorLevelUpReply { get; set; }
    [Field(704)] public SetWarriorStarUpReply? setWarriorStarUpReply { get; set; }
    [Field(705)] public UpdateWarriorReply? updateWarriorReply { get; set; }
    /// <summary>
    /// Shop and mail replies share the eight hundreds. Shop has 801 to 803, mail 804 to 808, and
    /// shop groups follow at 809 and 810, so no single unbroken range covers the shop alone.
    /// </summary>
    [Field(801)] public GetShopInfoReply? getShopInfoReply { get; set; }
    [Field(802)] public BuyItemReply? buyItemReply { get; set; }
    [Field(803)] public ResetShopInfoReply? resetShopInfoReply { get; set; }
    [Field(804)] public GetMailListReply? getMailListReply { get; set; }
    [Field(805)] public GetMailRewardReply? getMailRewardReply { get; set; }
    [Field(806)] public SetMailReadReply? setMailReadReply { get; set; }
    [Field(807)] public GetMailAllReply? getMailAllReply { get; set; }
    [Field(808)] public DeleteMailReply? deleteMailReply { get; set; }
    [Field(809)] public GetShopGroupInfoReply? getShopGroupInfoReply { get; set; }
    [Field(810)] public ResetShopGroupInfoReply? resetShopGroupInfoReply { get; set; }
    [Field(820)] public GetDiamondShopInfoReply? getDiamondShopInfoReply { get; set; }
    /// <summary>
    /// The three rank replies differ in shape. World and alliance ranks include season fields,
    /// while the local rank has only the list and the player's own entry.
    /// </summary>
    [Field(830)] public GetWorldRankReply? getWorldRankReply { get; set; }
    [Field(831)] public GetLocalRankReply? getLocalRankReply { get; set; }
    [Field(832)] public GetAllianceRankReply? getAllianceRankReply { get; set; }
    [Field(901)] public GetLuckyDrawInfoReply? getLuckyDrawInfoReply { get; set; }
    [Field(902)] public LuckyDrawReply? luckyDrawReply { get; set; }
    [Field(1001)] public GetTeamListReply? getTeamListReply { get; set; }
    [Field(1002)] public SetTeamReply? setTeamReply { get; set; }
    /// <summary>
    /// Mission replies occupy 1101 to 1111. The general mission changes are not among them but come
    /// in updateMissionReply at 82, possibly in the same message.
    /// </summary>
    [Field(1101)] public GetDailyMissionsReply? getDailyMissionsReply { get; set; }
    [Field(1102)] public GetAchievementMissionsReply? getAchievementMissionsReply { get; set; }
    [Field(1103)] public GetAllianceMissionsReply? getAllianceMissionsReply { get; set; }
    [Field(1104)] public GetStoryMissionsReply? getStoryMissionsReply { get; set; }
    [Field(1105)] public ScoreChestExchangeReply? scoreChestExchangeReply { get; set; }
    [Field(1106)] public MissionAwardReply? missionAwardReply { get; set; }
    [Field(1107)] public StoryMissionAwardReply? storyMissionAwardReply { get; set; }
    [Field(1108)] public RefreshAllianceMissionReply? refreshAllianceMissionReply { get; set; }
    [Field(1109)] public StartAllianceMissionReply? startAllianceMissionReply { get; set; }
    [Field(1110)] public AutoAllianceMissionReply? autoAllianceMissionReply { get; set; }
    [Field(1111)] public SpeedAllianceMissionReply? speedAllianceMissionReply { get; set; }
    /// <summary>
    /// The alliance block starts at 1200 itself, whereas many other blocks start one higher. A test
    /// such as number &gt; 1200 would leave this reply out.
    /// </summary>
    [Field(1200)] public GetAllianceListReply? getAllianceListReply { get; set; }
    [Field(1201)] public SetAllianceCreateReply? setAllianceCreateReply { get; set; }
    [Field(1202)] public SetAllianceRemoveReply? setAllianceRemoveReply { get; set; }
    [Field(1203)] public GetAllianceInfoReply? getAllianceInfoReply { get; set; }
    [Field(1204)] public SetAllianceJoinReply? setAllianceJoinReply { get; set; }
    [Field(1205)] public GetAllianceJoinListReply? getAllianceJoinListReply { get; set; }
    [Field(1206)] public SetAllianceJoinAdminReply? setAllianceJoinAdminReply { get; set; }
    [Field(1207)] public SetAllianceSetupReply? setAllianceSetupReply { get; set; }
    [Field(1208)] public SetAllianceAdminReply? setAllianceAdminReply { get; set; }
    /// <summary>
    /// Capitalised like its type, as with SystemNoticeReply, so lookups by property name have to
    /// match that spelling exactly.
    /// </summary>
    [Field(1209)] public Server.SetAlliancePowerReply? SetAlliancePowerReply { get; set; }
    [Field(1210)] public SetAllianceKickoutReply? setAllianceKickoutReply { get; set; }
    [Field(1211)] public SetAllianceQuitReply? setAllianceQuitReply { get; set; }
    [Field(1212)] public GetAllianceHelpListReply? getAllianceHelpListReply { get; set; }
    [Field(1213)] public SetAllianceHelpReply? setAllianceHelpReply { get; set; }
    [Field(1214)] public GetAllianceGiftListReply? getAllianceGiftListReply { get; set; }
    [Field(1215)] public GetAllianceGiftReply? getAllianceGiftReply { get; set; }
    [Field(1216)] public SetAllianceBuildingHelpReply? setAllianceBuildingHelpReply { get; set; }
    [Field(1217)] public SetAllianceWorkHelpReply? setAllianceWorkHelpReply { get; set; }
    /// <summary>
    /// Titan replies are set apart at 1220 to 1224, with 1218 and 1219 free before them. A new
    /// reply takes its number from its request, not simply the next free one.
    /// </summary>
    [Field(1220)] public GetAllianceTitanReply? getAllianceTitanReply { get; set; }
    [Field(1221)] public GetAllianceTitanBattleReply? getAllianceTitanBattleReply { get; set; }
    [Field(1222)] public GetAllianceTitanRankReply? getAllianceTitanRankReply { get; set; }
    [Field(1223)] public GetAllianceTitanRewardReply? getAllianceTitanRewardReply { get; set; }
    [Field(1224)] public GetAllianceTitanVigorReply? getAllianceTitanVigorReply { get; set; }
    [Field(1230)] public GetAllianceChatListReply? getAllianceChatListReply { get; set; }
    [Field(1231)] public GetAllianceMemberInfoReply? getAllianceMemberInfoReply { get; set; }
    /// <summary>
    /// Easy to confuse with getAllianceHelpListReply at 1212 and setAllianceHelpReply at 1213,
    /// which have their own types.
    /// </summary>
    [Field(1232)] public SetAllianceHelpListReply? setAllianceHelpListReply { get; set; }
    [Field(1301)] public GetServiceConfReply? getServiceConfReply { get; set; }
    [Field(1401)] public GetPvpInfoReply? getPvpInfoReply { get; set; }
    [Field(1402)] public GetPvpTargetReply? getPvpTargetReply { get; set; }
    /// <summary>
    /// 1403 is skipped here. Moving this reply down to fill the gap would separate it from its
    /// request number and shift its meaning for the other side.
    /// </summary>
    [Field(1404)] public GetPvpReply? getPvpReply { get; set; }
    [Field(1405)] public GetPvpRewardReply? getPvpRewardReply { get; set; }
    [Field(1406)] public GetPvpLogReply? getPvpLogReply { get; set; }
    [Field(1407)] public GetDefPvpLogReply? getDefPvpLogReply { get; set; }
    [Field(1408)] public GetPvpRevengeReply? getPvpRevengeReply { get; set; }
    [Field(1409)] public GetPvpRevengeRewardReply? getPvpRevengeRewardReply { get; set; }
    [Field(1410)] public GetPvpVigorReply? getPvpVigorReply { get; set; }
    [Field(1501)] public GetNewbieActivityDataReply? getNewbieActivityDataReply { get; set; }
    [Field(1502)] public GetNewbieActivityRewardReply? getNewbieActivityRewardReply { get; set; }
    [Field(1503)] public GetDaysActivityRewardReply? getDaysActivityRewardReply { get; set; }
    [Field(1504)] public SetDaysSaleReply? setDaysSaleReply { get; set; }
    [Field(1600)] public SetVipInfoReply? setVipInfoReply { get; set; }
    [Field(1601)] public SetVipExpReply? setVipExpReply { get; set; }
    [Field(1602)] public GetVipDailyGiftReply? getVipDailyGiftReply { get; set; }
    [Field(1603)] public GetVipLevelGiftReply? getVipLevelGiftReply { get; set; }
    [Field(1701)] public GetChatChannelLogsReply? getChatChannelLogsReply { get; set; }
    [Field(1702)] public SendChatMessageReply? sendChatMessageReply { get; set; }
    [Field(1703)] public SetChatBlacklistReply? setChatBlacklistReply { get; set; }
    [Field(1704)] public GetChatBlacklistReply? getChatBlacklistReply { get; set; }
    [Field(1705)] public RemoveChatBlacklistReply? removeChatBlacklistReply { get; set; }
    [Field(1706)] public ReportChatMessageReply? reportChatMessageReply { get; set; }
    [Field(1801)] public GetActivityCheckInStatusReply? getActivityCheckInStatusReply { get; set; }
    [Field(1802)] public GetActivityCheckInRewardReply? getActivityCheckInRewardReply { get; set; }
    [Field(1803)] public GetActivityGodsStatusReply? getActivityGodsStatusReply { get; set; }
    [Field(1804)] public GetActivityGodsRewardReply? getActivityGodsRewardReply { get; set; }
    [Field(1805)] public GetActivityContractStatusReply? getActivityContractStatusReply { get; set; }
    [Field(1806)] public GetActivityContractRewardReply? getActivityContractRewardReply { get; set; }
    [Field(1807)] public GetActivityDiamondStatusReply? getActivityDiamondStatusReply { get; set; }
    [Field(1808)] public GetActivityDiamondRewardReply? getActivityDiamondRewardReply { get; set; }
    /// <summary>
    /// Numbers jump from 1808 to 1828 within the same hundred. Declaration order follows the
    /// numbers, which makes a duplicate easier to spot when a property is added.
    /// </summary>
    [Field(1828)] public GetCdkeyRewardReply? getCdkeyRewardReply { get; set; }
    [Field(1829)] public GetUrlRewardReply? getUrlRewardReply { get; set; }
    /// <summary>
    /// Both the type and the property end in Replay, so a search or name rule based on the ending
    /// Reply passes over this one, although the type implements IReply like the others.
    /// </summary>
    [Field(1901)] public GetPushGiftReplay? getPushGiftReplay { get; set; }
}

/// <summary>
/// The explicit numbers are what identify a value outside the program, so they must stay fixed even
/// if members are reordered. A C# enum variable can also hold an unlisted number such as 3, so a
/// switch on it needs a default branch.
/// </summary>
public enum EXIT_TYPE
{
    EXIT_TYPE_DEFAULT = 0,
    EXIT_TYPE_NONEED = 1,
    EXIT_TYPE_FORCE = 2,
}

public sealed class ErrorInfo : Record
{
    [Field(1)] public string info { get; set; } = "";
    /// <summary>
    /// Starts as EXIT_TYPE_DEFAULT, since 0 is the initial value of an enum property. An error with
    /// no exit type set therefore looks the same as one sent with 0.
    /// </summary>
    [Field(2)] public EXIT_TYPE exitType { get; set; }
}
