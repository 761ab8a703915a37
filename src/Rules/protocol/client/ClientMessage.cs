/*
 * Wraps what the client sends in one envelope, in which the field number of the property that's
 * set tells which request it is. ProtoHead describes the sender and the transmission, DeviceInfo
 * the hardware, and Login the server and device to log in with. The properties for requests start
 * as null, so a sender fills in the header and sets one of them, and a receiver looks for the one
 * that isn't null. Numbers are grouped by area, for example 300 to 325 for the city and 1101 to
 * 1111 for missions. A new request can take a free number, but existing ones must keep theirs.
 */
namespace Client;

/// <summary>
/// A message from the client: the header and normally one request. To send a request without content, set its field to an empty
/// object.
/// </summary>
public sealed class ClientMessage : Record
{
    [Field(1)] public ProtoHead? protoHead { get; set; }
    [Field(2)] public DeviceInfo? deviceInfo { get; set; }
    /// <summary>
    /// In the Protocol Buffers encoding, numbers from 16 to 2047 need a tag of two bytes. Here it's
    /// 101 * 8 + 2 = 810, or AA 06 in hexadecimal, where the 2 stands for content with a length. A
    /// number above 2047 would take a third byte.
    /// </summary>
    [Field(101)] public Login? login { get; set; }
    /// <summary>
    /// The property is playInfo although its type is PlayerInfo. It's a separate request from
    /// getPlayerInfo, number 209, which can also ask for a simulated opponent.
    /// </summary>
    [Field(201)] public PlayerInfo? playInfo { get; set; }
    [Field(202)] public SetNickname? setNickname { get; set; }
    /// <summary>
    /// The avatarId in this request is a plain number, but avatarFrameId in number 205 is ZigZag.
    /// ID 7 is therefore encoded as 7 here and as 14 there.
    /// </summary>
    [Field(203)] public SetAvatar? setAvatar { get; set; }
    [Field(204)] public SetNationalFlag? setNationalFlag { get; set; }
    [Field(205)] public SetAvatarFrame? setAvatarFrame { get; set; }
    [Field(206)] public SetLanguage? setLanguage { get; set; }
    [Field(207)] public BuySkillPoint? buySkillPoint { get; set; }
    [Field(208)] public GetVigorPoint? getVigorPoint { get; set; }
    [Field(209)] public GetPlayerInfo? getPlayerInfo { get; set; }
    [Field(210)] public GetFirstPayReward? getFirstPayReward { get; set; }
    [Field(211)] public EasyBuy? easyBuy { get; set; }
    [Field(212)] public EasyBuyInfo? easyBuyInfo { get; set; }
    [Field(213)] public SetNewbieHelp? setNewbieHelp { get; set; }
    /// <summary>
    /// GetPlayerBuildings has no fields, so its presence is the whole request. In the Protocol
    /// Buffers encoding, an empty object becomes the tag and a length of 0, E2 12 00 in
    /// hexadecimal, while null leaves no trace in the message.
    /// </summary>
    [Field(300)] public GetPlayerBuildings? getPlayerBuildings { get; set; }
    [Field(301)] public GetPlayerBuildingInfo? getPlayerBuildingInfo { get; set; }
    [Field(302)] public SetPlayerBuildingCreate? setPlayerBuildingCreate { get; set; }
    [Field(303)] public SetPlayerBuildingUpdate? setPlayerBuildingUpdate { get; set; }
    [Field(304)] public SetPlayerBuildingRemove? setPlayerBuildingRemove { get; set; }
    [Field(305)] public GetPlayerBuildingReward? getPlayerBuildingReward { get; set; }
    [Field(306)] public SetPlayerBuildingWork? setPlayerBuildingWork { get; set; }
    /// <summary>
    /// Three requests speed things up: this one for construction, 315 for a building's work and 321
    /// for research. They share payType and itemList, but research has them at 1 and 2 instead of 2
    /// and 3 because no instanceId comes first.
    /// </summary>
    [Field(310)] public SetUpSpeedBuildingUpdate? setUpSpeedBuildingUpdate { get; set; }
    [Field(311)] public SetUnLockBuildingQueue? setUnLockBuildingQueue { get; set; }
    [Field(312)] public GetBuildingQueue? getBuildingQueue { get; set; }
    [Field(313)] public GetBuildingMarket? getBuildingMarket { get; set; }
    [Field(314)] public SetBuildingMarket? setBuildingMarket { get; set; }
    [Field(315)] public SetUpSpeedBuildingWork? setUpSpeedBuildingWork { get; set; }
    /// <summary>
    /// Cancelling depends on what's under way: 316 is for a removal, 317 for an upgrade and 318 for
    /// work. These three have the same content, an instanceId, so the number alone tells them
    /// apart. Research is cancelled with 322, which takes a scienceId.
    /// </summary>
    [Field(316)] public CancelBuildingRemove? cancelBuildingRemove { get; set; }
    [Field(317)] public CancelBuildingUpdate? cancelBuildingUpdate { get; set; }
    [Field(318)] public CancelBuildingWork? cancelBuildingWork { get; set; }
    [Field(319)] public GetBuildingAcademy? getBuildingAcademy { get; set; }
    [Field(320)] public SetBuildingAcademy? setBuildingAcademy { get; set; }
    [Field(321)] public SetUpSpeedBuildingAcademy? setUpSpeedBuildingAcademy { get; set; }
    [Field(322)] public CancelBuildingAcademy? cancelBuildingAcademy { get; set; }
    [Field(323)] public SetBuildingPower? setBuildingPower { get; set; }
    [Field(324)] public MoveBuildingBase? moveBuildingBase { get; set; }
    [Field(325)] public GetBuildingAcademying? getBuildingAcademying { get; set; }
    /// <summary>
    /// Requests about dungeons form three blocks: 400 to 413 for scenes, 420 to 430 for PvE and 451
    /// to 453 for daily dungeons.
    /// </summary>
    [Field(400)] public GetPlayerSceneChapter? getPlayerSceneChapter { get; set; }
    [Field(401)] public GetPlayerSceneDungeon? getPlayerSceneDungeon { get; set; }
    [Field(402)] public GetPlayerSceneDungeonContent? getPlayerSceneDungeonContent { get; set; }
    [Field(403)] public GetPlayerSceneChapterReward? getPlayerSceneChapterReward { get; set; }
    [Field(404)] public GetPlayerSceneDungeonReward? getPlayerSceneDungeonReward { get; set; }
    [Field(405)] public GetPlayerSceneDungeonNodeReward? getPlayerSceneDungeonNodeReward { get; set; }
    [Field(406)] public ResetPlayerSceneDungeonContent? resetPlayerSceneDungeonContent { get; set; }
    [Field(407)] public GetSceneDungeonBattleReward? getSceneDungeonBattleReward { get; set; }
    [Field(408)] public GetSceneDungeonResourceReward? getSceneDungeonResourceReward { get; set; }
    [Field(409)] public GetSceneDungeonRandomReward? getSceneDungeonRandomReward { get; set; }
    [Field(410)] public GetSceneDungeonItemBox? getSceneDungeonItemBox { get; set; }
    [Field(411)] public GetSceneDungeonBuffBox? getSceneDungeonBuffBox { get; set; }
    [Field(412)] public GetSceneDungeonItemBoxReward? getSceneDungeonItemBoxReward { get; set; }
    [Field(413)] public GetSceneDungeonBuffBoxReward? getSceneDungeonBuffBoxReward { get; set; }
    [Field(420)] public GetPveChapter? getPveChapter { get; set; }
    [Field(421)] public GetPveDungeon? getPveDungeon { get; set; }
    [Field(422)] public GetPveDungeonNode? getPveDungeonNode { get; set; }
    [Field(423)] public GetPveStarReward? getPveStarReward { get; set; }
    [Field(424)] public GetPveBattleReward? getPveBattleReward { get; set; }
    [Field(425)] public GetPveNodeReward? getPveNodeReward { get; set; }
    [Field(426)] public GetPveFastReward? getPveFastReward { get; set; }
    [Field(427)] public GetBattleSeed? getBattleSeed { get; set; }
    [Field(428)] public GetPveLastLog? getPveLastLog { get; set; }
    [Field(429)] public SetPveDungeonNodeReset? setPveDungeonNodeReset { get; set; }
    [Field(430)] public GetPveBattleRewardforNew? getPveBattleRewardforNew { get; set; }
    [Field(451)] public GetDailyDungeon? getDailyDungeon { get; set; }
    [Field(452)] public GetDailyDungeonNode? getDailyDungeonNode { get; set; }
    [Field(453)] public GetDailyBattleReward? getDailyBattleReward { get; set; }
    [Field(501)] public GetHeroList? getHeroList { get; set; }
    [Field(502)] public SetHeroBattle? setHeroBattle { get; set; }
    /// <summary>
    /// Takes a user ID and no hero ID, just like getHeroList. The two differ in their number, not
    /// in their content.
    /// </summary>
    [Field(503)] public GetHero? getHero { get; set; }
    /// <summary>
    /// SetHeroEquip refers to a stack the player owns, while mItemId in the next request is a type
    /// of item. An ID that's right for one is wrong for the other.
    /// </summary>
    [Field(504)] public SetHeroEquip? setHeroEquip { get; set; }
    [Field(505)] public SetHeroEquipMerge? setHeroEquipMerge { get; set; }
    [Field(506)] public SetHeroQualityUp? setHeroQualityUp { get; set; }
    [Field(507)] public SetHeroLevelUp? setHeroLevelUp { get; set; }
    [Field(508)] public SetHeroStarUp? setHeroStarUp { get; set; }
    /// <summary>
    /// Uses up fragments to create a hero. A player who has too few can first exchange universal
    /// tokens for them with 510, so the higher number may have to be sent first.
    /// </summary>
    [Field(509)] public SetHeroMerge? setHeroMerge { get; set; }
    [Field(510)] public SetHeroFragment? setHeroFragment { get; set; }
    [Field(511)] public SetHeroDraug? setHeroDraug { get; set; }
    [Field(512)] public SetHeroDraugUp? setHeroDraugUp { get; set; }
    /// <summary>
    /// The first of two steps: this offers a random draug for a slot given by heroId and gridId,
    /// and 515 then refers to the offer by draugId. Until it's accepted, the slot keeps its current
    /// draug.
    /// </summary>
    [Field(513)] public SetHeroDraugRinse? setHeroDraugRinse { get; set; }
    [Field(514)] public SetHeroSkillUp? setHeroSkillUp { get; set; }
    [Field(515)] public SetHeroDraugRinseSave? setHeroDraugRinseSave { get; set; }
    /// <summary>
    /// Number 516 isn't used in this class, and neither is 1403. A number can't be derived from a
    /// property's position, so it has to be looked up.
    /// </summary>
    [Field(517)] public GetHeroSkillCdInfo? getHeroSkillCdInfo { get; set; }
    [Field(518)] public SetHeroAutoQualityUp? setHeroAutoQualityUp { get; set; }
    /// <summary>
    /// The order of the two IDs sets the direction: progress goes from heroId1 to heroId2. Swapping
    /// them would transfer it the wrong way.
    /// </summary>
    [Field(519)] public SetHeroExtend? setHeroExtend { get; set; }
    [Field(601)] public GetItemList? getItemList { get; set; }
    /// <summary>
    /// UseItem and SellItem have identical fields, the ID of a stack and a quantity. Setting the
    /// wrong property would sell what should be used, and nothing in the content would reveal it.
    /// </summary>
    [Field(602)] public UseItem? useItem { get; set; }
    [Field(603)] public SellItem? sellItem { get; set; }
    [Field(701)] public GetWarrior? getWarrior { get; set; }
    [Field(702)] public GetWarriorList? getWarriorList { get; set; }
    [Field(703)] public SetWarriorLevelUp? setWarriorLevelUp { get; set; }
    [Field(704)] public SetWarriorStarUp? setWarriorStarUp { get; set; }
    /// <summary>
    /// The 800s cover several areas: shops have 801 to 803, 809, 810 and 820, mail has 804 to 808,
    /// and rankings have 830 to 832.
    /// </summary>
    [Field(801)] public GetShopInfo? getShopInfo { get; set; }
    [Field(802)] public BuyItem? buyItem { get; set; }
    [Field(803)] public ResetShopInfo? resetShopInfo { get; set; }
    [Field(804)] public GetMailList? getMailList { get; set; }
    [Field(805)] public GetMailReward? getMailReward { get; set; }
    [Field(806)] public SetMailRead? setMailRead { get; set; }
    [Field(807)] public GetMailAll? getMailAll { get; set; }
    [Field(808)] public DeleteMail? deleteMail { get; set; }
    [Field(809)] public GetShopGroupInfo? getShopGroupInfo { get; set; }
    [Field(810)] public ResetShopGroupInfo? resetShopGroupInfo { get; set; }
    [Field(820)] public GetDiamondShopInfo? getDiamondShopInfo { get; set; }
    [Field(830)] public GetWorldRank? getWorldRank { get; set; }
    [Field(831)] public GetLocalRank? getLocalRank { get; set; }
    [Field(832)] public GetAllianceRank? getAllianceRank { get; set; }
    [Field(901)] public GetLuckyDrawInfo? getLuckyDrawInfo { get; set; }
    [Field(902)] public LuckyDraw? luckyDraw { get; set; }
    [Field(1001)] public GetTeamList? getTeamList { get; set; }
    [Field(1002)] public SetTeam? setTeam { get; set; }
    [Field(1101)] public GetDailyMissions? getDailyMissions { get; set; }
    [Field(1102)] public GetAchievementMissions? getAchievementMissions { get; set; }
    [Field(1103)] public GetAllianceMissions? getAllianceMissions { get; set; }
    [Field(1104)] public GetStoryMissions? getStoryMissions { get; set; }
    [Field(1105)] public ScoreChestExchange? scoreChestExchange { get; set; }
    /// <summary>
    /// The reward of a mission is claimed by instanceId here, but that of a story mission by
    /// configId in the next request.
    /// </summary>
    [Field(1106)] public MissionAward? missionAward { get; set; }
    [Field(1107)] public StoryMissionAward? storyMissionAward { get; set; }
    [Field(1108)] public RefreshAllianceMission? refreshAllianceMission { get; set; }
    [Field(1109)] public StartAllianceMission? startAllianceMission { get; set; }
    [Field(1110)] public AutoAllianceMission? autoAllianceMission { get; set; }
    [Field(1111)] public SpeedAllianceMission? speedAllianceMission { get; set; }
    [Field(1200)] public GetAllianceList? getAllianceList { get; set; }
    [Field(1201)] public SetAllianceCreate? setAllianceCreate { get; set; }
    [Field(1202)] public SetAllianceRemove? setAllianceRemove { get; set; }
    [Field(1203)] public GetAllianceInfo? getAllianceInfo { get; set; }
    [Field(1204)] public SetAllianceJoin? setAllianceJoin { get; set; }
    [Field(1205)] public GetAllianceJoinList? getAllianceJoinList { get; set; }
    [Field(1206)] public SetAllianceJoinAdmin? setAllianceJoinAdmin { get; set; }
    [Field(1207)] public SetAllianceSetup? setAllianceSetup { get; set; }
    [Field(1208)] public SetAllianceAdmin? setAllianceAdmin { get; set; }
    /// <summary>
    /// The property has exactly the name of its type, whereas its neighbors start with a lowercase
    /// letter. The qualifier makes clear that the type is meant.
    /// </summary>
    [Field(1209)] public Client.SetAlliancePower? SetAlliancePower { get; set; }
    [Field(1210)] public SetAllianceKickout? setAllianceKickout { get; set; }
    [Field(1211)] public SetAllianceQuit? setAllianceQuit { get; set; }
    [Field(1212)] public GetAllianceHelpList? getAllianceHelpList { get; set; }
    [Field(1213)] public SetAllianceHelp? setAllianceHelp { get; set; }
    [Field(1214)] public GetAllianceGiftList? getAllianceGiftList { get; set; }
    [Field(1215)] public GetAllianceGift? getAllianceGift { get; set; }
    [Field(1216)] public SetAllianceBuildingHelp? setAllianceBuildingHelp { get; set; }
    [Field(1217)] public SetAllianceWorkHelp? setAllianceWorkHelp { get; set; }
    [Field(1220)] public GetAllianceTitan? getAllianceTitan { get; set; }
    [Field(1221)] public GetAllianceTitanBattle? getAllianceTitanBattle { get; set; }
    [Field(1222)] public GetAllianceTitanRank? getAllianceTitanRank { get; set; }
    [Field(1223)] public GetAllianceTitanReward? getAllianceTitanReward { get; set; }
    [Field(1224)] public GetAllianceTitanVigor? getAllianceTitanVigor { get; set; }
    [Field(1230)] public GetAllianceChatList? getAllianceChatList { get; set; }
    [Field(1231)] public GetAllianceMemberInfo? getAllianceMemberInfo { get; set; }
    [Field(1232)] public SetAllianceHelpList? setAllianceHelpList { get; set; }
    [Field(1301)] public GetServiceConf? getServiceConf { get; set; }
    [Field(1401)] public GetPvpInfo? getPvpInfo { get; set; }
    [Field(1402)] public GetPvpTarget? getPvpTarget { get; set; }
    [Field(1404)] public GetPvp? getPvp { get; set; }
    [Field(1405)] public GetPvpReward? getPvpReward { get; set; }
    [Field(1406)] public GetPvpLog? getPvpLog { get; set; }
    [Field(1407)] public GetDefPvpLog? getDefPvpLog { get; set; }
    [Field(1408)] public GetPvpRevenge? getPvpRevenge { get; set; }
    [Field(1409)] public GetPvpRevengeReward? getPvpRevengeReward { get; set; }
    [Field(1410)] public GetPvpVigor? getPvpVigor { get; set; }
    [Field(1501)] public GetNewbieActivityData? getNewbieActivityData { get; set; }
    [Field(1502)] public GetNewbieActivityReward? getNewbieActivityReward { get; set; }
    [Field(1503)] public GetDaysActivityReward? getDaysActivityReward { get; set; }
    [Field(1504)] public SetDaysSale? setDaysSale { get; set; }
    [Field(1600)] public SetVipInfo? setVipInfo { get; set; }
    /// <summary>
    /// Unlike setVipInfo, this one does change something. A count of 0 isn't an empty request: it
    /// buys an item and uses it immediately.
    /// </summary>
    [Field(1601)] public SetVipExp? setVipExp { get; set; }
    /// <summary>
    /// This request and the next contain just a vipLevel, so the number decides whether the daily
    /// gift or the level's gift is meant.
    /// </summary>
    [Field(1602)] public GetVipDailyGift? getVipDailyGift { get; set; }
    [Field(1603)] public GetVipLevelGift? getVipLevelGift { get; set; }
    [Field(1701)] public GetChatChannelLogs? getChatChannelLogs { get; set; }
    [Field(1702)] public SendChatMessage? sendChatMessage { get; set; }
    [Field(1703)] public SetChatBlacklist? setChatBlacklist { get; set; }
    [Field(1704)] public GetChatBlacklist? getChatBlacklist { get; set; }
    [Field(1705)] public RemoveChatBlacklist? removeChatBlacklist { get; set; }
    [Field(1706)] public ReportChatMessage? reportChatMessage { get; set; }
    [Field(1801)] public GetActivityCheckInStatus? getActivityCheckInStatus { get; set; }
    [Field(1802)] public GetActivityCheckInReward? getActivityCheckInReward { get; set; }
    [Field(1803)] public GetActivityGodsStatus? getActivityGodsStatus { get; set; }
    [Field(1804)] public GetActivityGodsReward? getActivityGodsReward { get; set; }
    [Field(1805)] public GetActivityContractStatus? getActivityContractStatus { get; set; }
    [Field(1806)] public GetActivityContractReward? getActivityContractReward { get; set; }
    [Field(1807)] public GetActivityDiamondStatus? getActivityDiamondStatus { get; set; }
    [Field(1808)] public GetActivityDiamondReward? getActivityDiamondReward { get; set; }
    /// <summary>
    /// The numbers jump from 1808 to 1828 here, although the block of activities continues up to
    /// 1829.
    /// </summary>
    [Field(1828)] public GetCdkeyReward? getCdkeyReward { get; set; }
    [Field(1829)] public GetUrlReward? getUrlReward { get; set; }
}

public sealed class ProtoHead : Record
{
    [Field(1, ZigZag)] public int resend { get; set; } // 1 if the request was sent before
    /// <summary>
    /// Identifies the sender for the whole message. Many requests have a userId of their own in
    /// addition, such as GetPlayerInfo, where it tells whose data is wanted.
    /// </summary>
    [Field(2, ZigZag)] public int userId { get; set; }
    [Field(3)] public string version { get; set; } = "";
    [Field(4, ZigZag)] public int hd { get; set; }
    [Field(5, ZigZag)] public int plat { get; set; } // 1 iPhone, 2 everything else
    /// <summary>
    /// Whole seconds in a signed 32-bit number, which can represent times until January 2038.
    /// </summary>
    [Field(6, ZigZag)] public int time { get; set; } // Unix time of the request
    [Field(7)] public string resVer { get; set; } = ""; // version of the game data
}

public sealed class Login : Record
{
    [Field(1, ZigZag)] public int serverId { get; set; }
    /// <summary>
    /// The device's ID belongs to the login, whereas DeviceInfo describes its hardware and has no
    /// ID.
    /// </summary>
    [Field(2)] public string deviceId { get; set; } = "";
    [Field(3, Required)] public int seq { get; set; } // 1 for the first login, or the number of earlier reconnections
    /// <summary>
    /// A plain number, whereas languageId in SetLanguage is ZigZag. The value 3 is encoded as 3
    /// here and as 6 there.
    /// </summary>
    [Field(4)] public int language { get; set; }
}

/// <summary>
/// Sent in field 2 of ClientMessage, beside the request and not inside Login, so the format allows
/// it with any request.
/// </summary>
public sealed class DeviceInfo : Record
{
    [Field(1)] public string deviceModel { get; set; } = "";
    [Field(2)] public string cpuType { get; set; } = "";
    [Field(3, ZigZag)] public int cpuCoreNum { get; set; }
    [Field(4, ZigZag)] public int cpuFrequency { get; set; }
    [Field(5, ZigZag)] public int systemMemory { get; set; }
    [Field(6)] public string gpuName { get; set; } = "";
    [Field(7)] public string gpuType { get; set; } = "";
    [Field(8, ZigZag)] public int gpuMemory { get; set; }
    [Field(9, ZigZag)] public int maxTextureSize { get; set; }
}
