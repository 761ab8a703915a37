using Client;
using Server;

namespace VelkGame;

public sealed partial class PlayerContext
{
    /// <summary>Saves the tutorial progress on the server.</summary>
    public void SetNewbieHelp(string record) => NetworkManager.Instance.Send<SetNewbieHelpReply>(
        new ClientMessage { setNewbieHelp = new() { configId = record } }, reply => UserBase.GuideRecords = reply.configId,
        ServerMessages.LogError);
}
