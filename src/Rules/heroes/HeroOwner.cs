namespace VelkGame;

/// <summary>
/// Whose hero it is: the tables that hold for it, and what its player's city and other heroes add to it. This one is somebody
/// else, of whom nothing more is known than the hero's record.
/// </summary>
public class HeroOwner(ConfigDataMgr config)
{
    public virtual ConfigDataMgr Config => config;

    /// <summary>What the academy has found out for the fight.</summary>
    public virtual IEnumerable<IntIntFloat> Research => [];

    /// <summary>The most stars that a hero of a kind has; null without one.</summary>
    public virtual int? GetStars(int roleId) => null;

    /// <summary>Whether the player hasn't looked at the hero yet.</summary>
    public virtual bool IsNew(int uid) => false;

    /// <summary>
    /// Hears how a hero changes, with what the change is about. Only the one who plays has screens that show it.
    /// </summary>
    public virtual void Notify<T>(GameEvent<T> change, T what)
    {
    }
}
