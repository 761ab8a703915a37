/*
 * Pins down the protobuf bytes that ProtocolSerializer writes and the input that it accepts or
 * rejects. Known messages are compared as hex, and other cases are read through the Read helper
 * and written back, so differences in form show in the output. Further tests convert a message
 * into another type and send random records of the types in RandomRecords.AllTypes through writing
 * and reading.
 */
namespace VelkGame.Tests;

public class ProtocolSerializerTests
{
    /// <summary>
    /// Some numbers are zigzag-encoded, others are plain: userId 100 becomes 200, "c801", but seq 1
    /// stays "01" and seq -1 takes ten bytes. Values set to 0 or "" are written, as in "12003000",
    /// and an empty Login still writes its seq.
    /// </summary>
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

    /// <summary>
    /// These rows start with "aa06", the tag of field 101 with a length, followed by the length of
    /// the login.
    /// </summary>
    private static Client.ClientMessage Login(Client.Login login) => new() { login = login };

    [Theory]
    [MemberData(nameof(KnownBytes))]
    public void Messages_consist_of_the_expected_bytes(string hex, Record record) =>
        Assert.Equal(hex, Convert.ToHexStringLower(ProtocolSerializer.Write(record)));

    /// <summary>
    /// In the fixed-size row, 4 is read as it is and written in zigzag form as 8. In the next, the
    /// varint is 2^33 + 2, of which 2 remains. In the last, field 100 comes as a number and as a
    /// group, and both move behind the known field.
    /// </summary>
    [Theory]
    [InlineData(typeof(Common.Item), "08020804", "0804")] // a later value replaces the first
    [InlineData(typeof(Client.ClientMessage), "0a0208020a021004", "0a0408021004")] // nested messages are merged
    [InlineData(typeof(Client.DeleteMail), "0802" + "0a020406", "080208040806")] // single values and a packed run
    [InlineData(typeof(Common.Item), "0d04000000", "0808")] // numbers of fixed size aren't zigzag-encoded
    [InlineData(typeof(Common.Item), "088280808020", "0802")] // only the lowest 32 bits count
    [InlineData(typeof(Common.Item), "a006010802a306" + "0801a406", "0802a00601a3060801a406")] // unknown fields go last
    public void Messages_are_normalized_when_they_are_read_and_written_back(Type type, string input, string output)
    {
        Record record = Read(type, input);
        Assert.Equal(output, Convert.ToHexStringLower(ProtocolSerializer.Write(record)));
    }

    /// <summary>
    /// In order: a tag without a value, field number 0, a length where a number belongs, a group
    /// without an end, a length of 5 with 3 bytes left, and a number where an item belongs.
    /// </summary>
    [Theory]
    [InlineData(typeof(Common.Item), "08")]
    [InlineData(typeof(Common.Item), "0001")]
    [InlineData(typeof(Common.Item), "0a00")]
    [InlineData(typeof(Common.Item), "a3060801")]
    [InlineData(typeof(Common.ItemManager), "0a05080208")]
    [InlineData(typeof(Common.ItemManager), "0802")]
    public void Invalid_messages_are_rejected(Type type, string input) =>
        Assert.Throws<InvalidDataException>(() => Read(type, input));

    [Fact]
    public void Converting_a_message_keeps_the_properties_that_both_types_have()
    {
        // These bytes contain the alliance's message, the cups that it requires, and a field that only newer servers send.
        Record alliance = Read(typeof(Common.Alliance), "1a01612806" + "a00601");
        // Properties are matched by name, not by field number: the message moves from field 3 to 2
        // and the cups from 5 to 4. The unknown field 100 isn't carried over.
        var settings = ProtocolSerializer.ConvertTo<Client.SetAllianceSetup>(alliance);
        Assert.Equal("1201612006", Convert.ToHexStringLower(ProtocolSerializer.Write(settings)));
    }

    [Fact]
    public void Converting_a_message_copies_its_lists()
    {
        var revenge = new Server.GetPvpRevengeReply { targetDefHeroList = { new Common.Hero { heroId = 7 } } };
        var target = ProtocolSerializer.ConvertTo<Server.GetPvpTargetReply>(revenge);
        Assert.Equal([7], target.targetDefHeroList.Select(hero => hero.heroId));
    }

    [Fact]
    public void Messages_of_all_types_stay_the_same_when_they_are_written_and_read()
    {
        var records = new RandomRecords(seed: 1);
        foreach (Type type in RandomRecords.AllTypes)
        {
            // The high density sets many fields at once. Bytes are compared instead of records,
            // which needs no equality on the types.
            string bytes = Convert.ToHexStringLower(ProtocolSerializer.Write(records.Create(type, density: 0.7)));
            Record copy = Read(type, bytes);
            // Unknown fields are kept and written back, so equal bytes alone wouldn't reveal a
            // field that the reader doesn't recognize.
            Assert.Null(copy.extensionObject);
            Assert.Equal(bytes, Convert.ToHexStringLower(ProtocolSerializer.Write(copy)));
        }
    }

    /// <summary>
    /// Creates the record by reflection because the type is known at run time only, so it needs a
    /// constructor without parameters. The reader is passed by reference to keep its position.
    /// </summary>
    private static Record Read(Type type, string hex)
    {
        var record = (Record)Activator.CreateInstance(type)!;
        var reader = new WireReader(Convert.FromHexString(hex));
        RecordType.Get(type).Read(record, ref reader);
        return record;
    }
}
