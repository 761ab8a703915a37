using Client;
using Server;

namespace VelkGame;

public sealed partial class PlayerContext
{
    /// <summary>Keeps the progress of the tutorial on the server.</summary>
    public void SetNewbieHelp(string record) => NetworkManager.Instance.Send<SetNewbieHelpReply>(
        new ClientMessage { setNewbieHelp = new() { configId = record } }, reply => UserBase.GuideRecords = reply.configId,
        ServerMessages.LogError);
}
