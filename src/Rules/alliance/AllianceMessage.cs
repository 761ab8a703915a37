namespace VelkGame;

/// <summary>Alliance events that are announced in the chat. The number of each event is part of its text key.</summary>
public enum AllianceMessage
{
    None, Joined, Left, Promoted, Demoted, Removed, BecameLeader, SettingsChanged, Founded,
    TitanAppeared, TitanDefeated, TitanEscaped, FinalBlow = 13, TitanOver = 15, Gift,
}
