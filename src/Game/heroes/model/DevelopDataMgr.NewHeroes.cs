/*
 * Tracks unseen heroes in a list that mirrors a stored string; InitNewHero must run first, because
 * each save overwrites that string.
 */
namespace VelkGame;

public sealed partial class DevelopDataMgr
{
    private List<int> _newHeroIds = [];

    /// <summary>Loads the IDs of the heroes that the player hasn't looked at yet.</summary>
    public void InitNewHero() => _newHeroIds = CityUtil.GetInt(App.Current.Store.GetString(PlayerPrefsKey.NewHeroes));

    public bool CurrHeroIsNew(int uid) => _newHeroIds.Contains(uid);

    public void AddNewHero(int uid)
    {
        // Avoids adding a duplicate, because Remove deletes only the first match.
        if (CurrHeroIsNew(uid)) return;
        _newHeroIds.Add(uid);
        SaveNewHeroes();
    }

    public void RemoveNewHero(int uid)
    {
        if (_newHeroIds.Remove(uid)) SaveNewHeroes();
    }

    /// <summary>
    /// IDs 3 and 7 are stored as "3;7".
    /// </summary>
    private void SaveNewHeroes() => App.Current.Store.SetString(PlayerPrefsKey.NewHeroes, string.Join(';', _newHeroIds));
}
