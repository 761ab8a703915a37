namespace VelkGame;

// The player's accounts with other services.
public sealed partial class PlayerContext
{
    /// <summary>ID of the social media account that's linked to this player; empty if no account is linked.</summary>
    public string bindFacebookID { get; set; } = "";
    public string LoginFacebookID { get; set; } = "";
    public string LoginFacebookName { get; set; } = "";

    /// <summary>ID of the platform's game account that's linked to this player; empty if no account is linked.</summary>
    public string bindGoogleOrAppleID { get; set; } = "";
    public string LoginGoogleOrAppleID { get; set; } = "";
    public string TovarinAccount { get; set; } = "";

    /// <summary>Whether the last sign-in to the platform's game account was successful.</summary>
    public bool SDKLogin { get; set; }
}
