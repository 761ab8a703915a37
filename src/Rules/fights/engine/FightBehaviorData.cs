using System.Globalization;

namespace VelkGame;

/// <summary>One action of a fight's player or auto-battle, for reading: "3:Click_Skill:1207" is a skill in bout 3.</summary>
public sealed record FightBehaviorData(int index, int bout, EMBehavio currType, string argument)
{
    public string behaviorStr => string.Create(
        CultureInfo.InvariantCulture, $"{bout}:{currType}{(argument == "" ? "" : ":")}{argument}");
}
