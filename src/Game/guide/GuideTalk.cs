namespace VelkGame;

/// <summary>How those look who speak in lessons and talks.</summary>
internal static class GuideTalk
{
    /// <summary>For so many seconds words stay at least: the second of two quick taps takes none away.</summary>
    public const double FirstLook = 0.4;

    private const string Tuva = "tuva-";

    public static string PictureOf(GuideFace face) =>
        Tuva + $"{(face == GuideFace.None ? GuideFace.Tell : face)}".ToLowerInvariant();

    /// <summary>The standing figure of a speaker, and the name; null for the narrator.</summary>
    public static (string Picture, string Name)? SpeakerOf(int roleId, int expression)
    {
        ConfigDataMgr config = ConfigDataMgr.Instance;
        if (roleId == 0 || config.GetRoleListConfig4ID(roleId) is not { } role) return null;
        string picture =
            role.Head.StartsWith(Tuva, StringComparison.Ordinal) ? PictureOf((GuideFace)expression) : role.Head + ".whole";
        return (picture, config.GetItemNameByID(roleId) ?? "");
    }

    public static void Speak(string audio)
    {
        if (audio is not ("" or "0")) SoundManager.Instance.Play2DSound(audio);
    }
}
