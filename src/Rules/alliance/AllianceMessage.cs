namespace VelkGame;

/// <summary>News of an alliance. Its texts and the chat use these numbers.</summary>
public enum AllianceMessage
{
    None, Joined, Left, Promoted, Demoted, Removed, BecameLeader, SettingsChanged, Founded,
    TitanAppeared, TitanDefeated, TitanEscaped, FinalBlow = 13, TitanOver = 15, Gift,
}
