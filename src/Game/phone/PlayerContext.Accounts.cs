namespace VelkGame;

// The accounts outside the game that lead to this player.
public sealed partial class PlayerContext
{
    /// <summary>The social account linked to this player; empty without one.</summary>
    public string bindFacebookID { get; set; } = "";
    public string LoginFacebookID { get; set; } = "";
    public string LoginFacebookName { get; set; } = "";

    /// <summary>The platform's game account linked to this player; empty without one.</summary>
    public string bindGoogleOrAppleID { get; set; } = "";
    public string LoginGoogleOrAppleID { get; set; } = "";
    public string TovarinAccount { get; set; } = "";

    /// <summary>The last sign-in to the platform's game account succeeded.</summary>
    public bool SDKLogin { get; set; }
}
