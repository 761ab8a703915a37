namespace VelkGame;

public sealed partial class DevelopDataMgr
{
    private const string NewHeroesKey = "newHero";

    private List<int> _newHeroes = [];

    /// <summary>Reads which heroes the player hasn't looked at yet; the marks outlive a restart.</summary>
    public void InitNewHero() => _newHeroes = CityUtil.GetInt(App.Current.Store.GetString(NewHeroesKey));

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

    private void SaveNewHeroes() => App.Current.Store.SetString(NewHeroesKey, string.Join(';', _newHeroes));
}
