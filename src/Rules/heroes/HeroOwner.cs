namespace VelkGame;

/// <summary>
/// The owner of a hero. The owner's research and other heroes affect the hero's attributes. Use this base class for players whose
/// research and other heroes aren't known.
/// </summary>
public class HeroOwner(ConfigDataMgr config)
{
    public virtual ConfigDataMgr Config => config;

    /// <summary>Bonuses from military research.</summary>
    public virtual IEnumerable<IntIntFloat> Research => [];

    /// <summary>
    /// Returns the highest number of stars among the owner's heroes of a kind, or null if the owner has no such hero.
    /// </summary>
    public virtual int? GetHeroStars(int roleId) => null;

    /// <summary>Whether the player hasn't looked at the hero yet.</summary>
    public virtual bool IsNew(int uid) => false;

    /// <summary>Raises an event about a change to a hero. Does nothing unless the owner is the player.</summary>
    public virtual void RaiseChangeEvent<T>(GameEvent<T> change, T what)
    {
    }
}
