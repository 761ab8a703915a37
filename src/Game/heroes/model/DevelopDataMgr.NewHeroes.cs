namespace VelkGame;

public sealed partial class DevelopDataMgr
{
    private List<int> _newHeroes = [];

    /// <summary>Loads the IDs of the heroes that the player hasn't looked at yet.</summary>
    public void InitNewHero() => _newHeroes = CityUtil.GetInt(App.Current.Store.GetString(PlayerPrefsKey.NewHeroes));

    public bool CurrHeroIsNew(int uid) => _newHeroes.Contains(uid);

    public void AddNewHero(int uid)
    {
        if (CurrHeroIsNew(uid)) return;
        _newHeroes.Add(uid);
        SaveNewHeroes();
    }

    public void RemoveNewHero(int uid)
    {
        if (_newHeroes.Remove(uid)) SaveNewHeroes();
    }

    private void SaveNewHeroes() => App.Current.Store.SetString(PlayerPrefsKey.NewHeroes, string.Join(';', _newHeroes));
}
