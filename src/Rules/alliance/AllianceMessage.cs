namespace VelkGame;

/// <summary>What an alliance tells its members. The texts have these numbers, and so does the chat.</summary>
public enum AllianceMessage
{
    None, Joined, Left, Promoted, Demoted, Removed, Leads, SetUp, Founded, TitanCame, TitanFell, TitanFled, LastBlow = 13,
    TitanOver = 15, Gift,
}
