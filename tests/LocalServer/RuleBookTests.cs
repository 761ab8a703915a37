using Mono.Cecil;
using Mono.Cecil.Cil;
using VelkGame.LocalServer;

namespace VelkGame.Tests;

public class RuleBookTests
{
    [Fact]
    public void Every_request_of_the_client_has_a_handler()
    {
        RuleBook rules = RuleBook.CreateWithAllDomains();
        string[] requests = [.. Requests()];
        Assert.True(requests.Length > 100, $"Only {requests.Length} requests were found.");
        Assert.DoesNotContain(requests, name => !rules.Handles(typeof(Client.ClientMessage).GetProperty(name)!.PropertyType));
    }

    /// <summary>Returns the requests that the client's code sends, except for the data that accompanies all of them.</summary>
    private static IEnumerable<string> Requests()
    {
        using ModuleDefinition game = ModuleDefinition.ReadModule(typeof(PlayerContext).Assembly.Location);
        return game.GetTypes().SelectMany(type => type.Methods).Where(method => method.HasBody)
            .SelectMany(method => method.Body.Instructions)
            .Where(step => step.OpCode == OpCodes.Callvirt || step.OpCode == OpCodes.Call)
            .Select(step => (MethodReference)step.Operand)
            .Where(called => called.DeclaringType.FullName == typeof(Client.ClientMessage).FullName && called.Name.StartsWith("set_"))
            .Select(called => called.Name["set_".Length..])
            .Except([nameof(Client.ClientMessage.protoHead), nameof(Client.ClientMessage.deviceInfo)])
            .ToHashSet();
    }
}
