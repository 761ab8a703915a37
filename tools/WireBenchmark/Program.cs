// Compares the speed of our message serializer with protobuf-net, using the same messages:
// dotnet run -c Release --project tools/WireBenchmark

using System.Diagnostics;
using System.Reflection;
using ProtoBuf;
using ProtoBuf.Meta;
using Server;
using VelkGame;

ServerMessage message = CreateLoginMessage();

// The first measurement of each serializer includes its initialization, so it doesn't matter which one comes first.
var watch = Stopwatch.StartNew();
// Writing and reading are timed together here, as they are for protobuf-net below.
byte[] bytes = ProtocolSerializer.Write(message);
ProtocolSerializer.Read<ServerMessage>(bytes);
TimeSpan ownFirst = watch.Elapsed;

watch.Restart();
// Building the model is part of the initialization, so it's included in the time.
RuntimeTypeModel model = CreateModel();
byte[] otherBytes = Write(model, message);
model.Deserialize<ServerMessage>(otherBytes.AsSpan());
TimeSpan otherFirst = watch.Elapsed;

// A difference is only reported, and the measurements continue.
if (!bytes.AsSpan().SequenceEqual(otherBytes)) Console.WriteLine("The two serializers don't write the same bytes!");

Console.WriteLine($"{bytes.Length:N0} bytes            our own      protobuf-net");
PrintTimes("first message", ownFirst, otherFirst);
PrintTimes(
    "write",
    MeasureTime(() => ProtocolSerializer.Write(message)),
    MeasureTime(() => Write(model, message)));
// Both serializers read the same array, so neither gets an easier input.
PrintTimes(
    "read",
    MeasureTime(() => ProtocolSerializer.Read<ServerMessage>(bytes)),
    MeasureTime(() => model.Deserialize<ServerMessage>(bytes.AsSpan())));

static void PrintTimes(string label, TimeSpan own, TimeSpan other) =>
    Console.WriteLine($"{label,-15} {own.TotalMicroseconds,12:N0} µs {other.TotalMicroseconds,12:N0} µs");

// The first 2,000 rounds aren't timed, so that one-time work such as JIT compilation weighs less.
// The result is the average of the next 2,000. For example, 30 ms in total is 15 µs per round.
static TimeSpan MeasureTime(Action action)
{
    const int rounds = 2000;
    for (int i = 0; i < rounds; i++) action();
    var watch = Stopwatch.StartNew();
    for (int i = 0; i < rounds; i++) action();
    return watch.Elapsed / rounds;
}

static byte[] Write(TypeModel model, ServerMessage message)
{
    using var stream = new MemoryStream();
    model.Serialize(stream, message);
    return stream.ToArray();
}

// Creates a typical login reply for somebody who has played for a few weeks.
static ServerMessage CreateLoginMessage()
{
    // A fixed time keeps the message the same in every run, so that results can be compared.
    const int time = 1_700_000_000;
    var message = new ServerMessage
    {
        serverTime = time,
        serverTimeZone = "28800",
        getPlayerBuildingsReply = new(),
        getHeroListReply = new(),
        getWarriorListReply = new(),
        getItemListReply = new() { item = new() },
    };
    // The numbers differ from item to item. The last one has configId 1300 and count 2100.
    for (int i = 1; i <= 300; i++)
        message.getItemListReply.item.item.Add(new() { instanceId = i, configId = 1000 + i, count = i * 7 });
    for (int i = 1; i <= 22; i++)
        message.getPlayerBuildingsReply.buildingList.Add(new() { id = i, level = i, endTime = time + i });
    for (int i = 1; i <= 100; i++)
        message.getWarriorListReply.warrior.Add(new() { warriorId = i, level = i });
    for (int i = 1; i <= 20; i++)
    {
        var hero = new Common.Hero { heroId = i, level = i + 20 };
        // These entries keep their default values, so they mostly test the handling of nested
        // messages, 120 in total.
        for (int slot = 1; slot <= 6; slot++) hero.equipList.Add(new());
        message.getHeroListReply.hero.Add(hero);
    }
    return message;
}

// Describes our messages to protobuf-net.
static RuntimeTypeModel CreateModel()
{
    RuntimeTypeModel model = RuntimeTypeModel.Create();
    // Otherwise protobuf-net would leave out zeros by its own rule. AddMessage sets the defaults
    // explicitly instead.
    model.UseImplicitZeroDefaults = false;
    // Messages contain other messages, so all subclasses are registered and not just
    // ServerMessage.
    foreach (Type type in typeof(Record).Assembly.GetTypes().Where(type => type.IsSubclassOf(typeof(Record))))
        AddMessage(model, type);
    return model;
}

static void AddMessage(RuntimeTypeModel model, Type type)
{
    // The default behavior is off because the fields are added below, based on our own attributes.
    MetaType message = model.Add(type, applyDefaultBehaviour: false);
    // A new instance shows the default value of each property. This requires a constructor without
    // parameters.
    object defaults = Activator.CreateInstance(type)!;
    foreach (PropertyInfo property in type.GetProperties())
    {
        if (property.GetCustomAttribute<FieldAttribute>() is not { } field) continue;

        ValueMember member = message.AddField(field.Number, property.Name);
        // ZigZag turns -1 into 1 and 1 into 2, so small negative numbers stay short. Both sides
        // must agree on it, or the values would be read wrongly.
        if (field.Options.HasFlag(FieldOptions.ZigZag)) member.DataFormat = DataFormat.ZigZag;
        // Required fields are written even if they have their default value, so they must not get
        // one here. Other numbers, enums and strings are left out when they equal the default.
        // Lists and nested messages don't need a default.
        if (field.Options.HasFlag(FieldOptions.Required))
            member.IsRequired = true;
        else if (property.PropertyType.IsValueType || property.PropertyType == typeof(string))
            member.DefaultValue = property.GetValue(defaults);
    }
}
