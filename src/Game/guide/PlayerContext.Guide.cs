/*
 * Sends the tutorial progress to the server and stores the configId from its reply in
 * UserBase.GuideRecords, so a failed request is only logged.
 */
using Client;
using Server;

namespace VelkGame;

public sealed partial class PlayerContext
{
    /// <summary>Saves the tutorial progress on the server.</summary>
    public void SetNewbieHelp(string record)
    {
        var request = new ClientMessage { setNewbieHelp = new() { configId = record } };
        NetworkManager.Instance.Send<SetNewbieHelpReply>(
            request, onReply: reply => UserBase.GuideRecords = reply.configId, onFailure: ServerMessages.LogError);
    }
}
