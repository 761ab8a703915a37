/*
 * Reads the compiled game assembly, collects each ClientMessage property that its code sets, and
 * checks that the rule book has a handler for the type of that property.
 */
using Mono.Cecil;
using Mono.Cecil.Cil;
using VelkGame.LocalServer;

namespace VelkGame.Tests;

public class RuleBookTests
{
    [Fact]
    public void Every_client_request_has_a_handler()
    {
        RuleBook rules = RuleBook.CreateWithAllDomains();
        HashSet<string> requests = FindSentRequests();
        // An empty set would satisfy the next check, so this one fails first if the scan stops
        // finding the requests.
        Assert.True(requests.Count > 100, $"Only {requests.Count} requests were found.");
        Assert.DoesNotContain(
            requests, name => !rules.HasHandlerFor(typeof(Client.ClientMessage).GetProperty(name)!.PropertyType));
    }

    /// <summary>
    /// Returns the names of the requests that the client's code sends. The header and the device information aren't requests.
    /// </summary>
    private static HashSet<string> FindSentRequests()
    {
        const string setterPrefix = "set_";
        using ModuleDefinition game = ModuleDefinition.ReadModule(typeof(PlayerContext).Assembly.Location);
        // GetTypes also returns nested types, so requests that are sent from lambdas and iterators
        // are found too.
        IEnumerable<MethodReference> calledMethods = game.GetTypes()
            .SelectMany(type => type.Methods)
            .Where(method => method.HasBody)
            .SelectMany(method => method.Body.Instructions)
            .Where(instruction => instruction.OpCode == OpCodes.Callvirt || instruction.OpCode == OpCodes.Call)
            .Select(instruction => (MethodReference)instruction.Operand);
        // ToHashSet runs the lazy query here, while the module is still open, and merges repeated
        // calls. "set_buyItem" becomes "buyItem".
        return calledMethods
            .Where(method => method.DeclaringType.FullName == typeof(Client.ClientMessage).FullName)
            .Where(method => method.Name.StartsWith(setterPrefix))
            .Select(method => method.Name[setterPrefix.Length..])
            .Except([nameof(Client.ClientMessage.protoHead), nameof(Client.ClientMessage.deviceInfo)])
            .ToHashSet();
    }
}
