using System.Globalization;

namespace VelkGame;

/// <summary>
/// An action of the player or auto-battle in a readable form. For example, "3:Click_Skill:1207" means that hero 1207 used a skill
/// after three rounds.
/// </summary>
public sealed record FightBehaviorData(int index, int bout, EMBehavio currType, string argument)
{
    public string behaviorStr => string.Create(
        CultureInfo.InvariantCulture, $"{bout}:{currType}{(argument == "" ? "" : ":")}{argument}");
}
