using Client;
using Common;

namespace VelkGame;

public sealed partial class PlayerContext
{
    /// <summary>The version of each team that was last sent to the server, by team number.</summary>
    private readonly Dictionary<int, Team> _sentTeams = [];

    public FormationModel formationModel => field ??= new(ConfigDataMgr.Instance, id => cityData.GetResearchLevelByID(id));

    public void GetTeamList() => NetworkManager.Instance.Send<Server.GetTeamListReply>(
        new ClientMessage { getTeamList = new() }, UpdateTeams, ServerMessages.LogError);

    /// <summary>Saves the changed teams. If the server refuses the changes, loads the last saved teams again.</summary>
    public void SetTeamReply() => SaveTeams(onFailure: result =>
    {
        ServerMessages.ShowError(result);
        GetTeamList();
    });

    public void SaveAllTeam()
    {
        foreach (FormationData team in formationModel.GetFormationList()) team.isOperation = true;
        SetTeamReply();
    }

    private void UpdateTeams(Server.GetTeamListReply reply)
    {
        // If the player has just saved a team, this list still contains the old one.
        formationModel.SetTeamListReply(reply.teamList.FindAll(team => !IsBeingSaved(team.orderId)));
        EventManager.BrocastT(EMDevelopEventType.OnCheckHeroSoldierState);
        if (formationModel.GetFormationList().Exists(team => team.isFightTeam)) return;

        // The player hasn't selected a team to fight with, so select the first one.
        formationModel.SetFightTeam(1);
        // If the server refuses to save the teams, only log the error. Loading the teams again would start an endless loop.
        SaveTeams(onFailure: ServerMessages.LogError);
    }

    private static bool IsBeingSaved(int number) => NetworkManager.Instance.IsPending(
        request => request.setTeam?.team.Exists(team => team.orderId == number) == true);

    private void SaveTeams(Action<RESULT> onFailure)
    {
        List<FormationData> changed = formationModel.GetOperationList();
        if (changed.Count == 0) return;

        var request = new SetTeam();
        request.team.AddRange(changed.Select(team => ProtocolSerializer.Clone(team.Team)));
        foreach (Team team in request.team) _sentTeams[team.orderId] = team;
        NetworkManager.Instance.Send<Server.SetTeamReply>(
            new ClientMessage { setTeam = request }, _ => OnTeamsSaved(), onFailure);
        // The current changes are being saved, so only later ones count as unsaved.
        formationModel.RestOperation();
        // If the player changes a team again and discards that change, return to this version, even if the server hasn't
        // confirmed it yet.
        formationModel.SetTeamListReply(request.team);
        EventManager.BrocastT(EMDevelopEventType.OnCheckHeroSoldierState);

        void OnTeamsSaved()
        {
            // Skip teams that have been saved again in the meantime, because this older version would undo the latest changes.
            List<Team> latest = request.team.FindAll(team => _sentTeams[team.orderId] == team);
            formationModel.SetTeamListReply(latest);
        }
    }
}
