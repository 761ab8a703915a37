namespace VelkGame.Tests;

public class ProtocolSerializerTests
{
    public static TheoryData<string, Record> KnownBytes => new()
    {
        { "", new Client.ClientMessage() },
        { "e21200", new Client.ClientMessage { getPlayerBuildings = new() } },
        { "aa1f0308c801", new Client.ClientMessage { getHeroList = new() { userId = 100 } } },
        { "aa060a0806120261621801200a", Login(new() { serverId = 3, deviceId = "ab", seq = 1, language = 10 }) },
        { "aa06021800", Login(new()) },
        { "aa060b18ffffffffffffffffff01", Login(new() { seq = -1 }) },
        { "0880c49fd50c", new Server.ServerMessage { serverTime = 1_700_000_000 } },
        { "2802", new Server.ServerMessage { needForceUpdate = 1 } },
        { "", new Server.User() },
        { "12003000", new Server.User { nickname = "", level = 0 } },
        { "0800", new Server.SetTeamReply() },
        { "0801", new Common.Item { instanceId = -1 } },
        { "080208040806", new Client.DeleteMail { delMailIds = { 1, 2, 3 } } },
    };

    private static Client.ClientMessage Login(Client.Login login) => new() { login = login };

    [Theory]
    [MemberData(nameof(KnownBytes))]
    public void A_record_has_exactly_these_bytes(string hex, Record record) =>
        Assert.Equal(hex, Convert.ToHexStringLower(ProtocolSerializer.Write(record)));
}
