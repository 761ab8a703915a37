namespace VelkGame;

/// <summary>Portraits, names and voices of the speakers in tutorials and dialogues.</summary>
internal static class GuideTalk
{
    /// <summary>Minimum time for which a text stays visible, in seconds. It prevents skipping texts with a double tap.</summary>
    public const double MinTextSeconds = 0.4;

    private const string TuvaPrefix = "tuva-";

    /// <summary>Returns the name of the picture that shows Tuva with this facial expression.</summary>
    public static string GetTuvaPicture(GuideFace face)
    {
        GuideFace shownFace = face == GuideFace.None ? GuideFace.Tell : face;
        return TuvaPrefix + shownFace.ToString().ToLowerInvariant();
    }

    /// <summary>Returns the full-length picture and the name of a speaker, or null for the narrator.</summary>
    public static (string Picture, string Name)? FindSpeaker(int roleId, int expression)
    {
        ConfigDataMgr config = ConfigDataMgr.Instance;
        if (roleId == 0 || config.GetRoleListConfig4ID(roleId) is not { } role) return null;

        bool isTuva = role.Head.StartsWith(TuvaPrefix, StringComparison.Ordinal);
        string picture = isTuva ? GetTuvaPicture((GuideFace)expression) : role.Head + ".whole";
        return (picture, config.GetItemNameByID(roleId) ?? "");
    }

    public static void PlayVoice(string audio)
    {
        if (audio is not ("" or "0")) SoundManager.Instance.Play2DSound(audio);
    }
}
