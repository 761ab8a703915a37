namespace VelkGame;

/// <summary>
/// Alliance events that are announced in the chat. Each event's text has a key with its number, such as "AllianceMessage_01" for
/// <see cref="Joined"/>.
/// </summary>
public enum AllianceMessage
{
    None, Joined, Left, Promoted, Demoted, Removed, BecameLeader, SettingsChanged, Founded,
    TitanAppeared, TitanDefeated, TitanEscaped, FinalBlow = 13, TitanOver = 15, Gift,
}
