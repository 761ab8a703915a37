using System.Collections;

namespace VelkGame;

/// <summary>Client-only members of <see cref="ConfigDataMgr"/>.</summary>
public static partial class ConfigDataMgrClient
{
    extension(ConfigDataMgr)
    {
        /// <summary>The client's tables, with texts in the player's language. The local server has its own tables.</summary>
        public static ConfigDataMgr Instance => ClientTables.Instance.Tables;
    }

    extension(ConfigDataMgr tables)
    {
        /// <summary>Loads all tables, and reports the progress to the loading screen.</summary>
        public IEnumerator PreloadGameData(Action<int, string>? onProgress)
        {
            yield return new WaitForEndOfFrame();
            onProgress?.Invoke(6, Texts.LoadConfigData);
            foreach (DataGetterBase table in tables.GetAllPreLoadConfig()) table.Load();
            tables.InitBattleParameter();
            tables.AllDataLoaded = true;
            Debug.Log("DataManager > PreloadGameData() End");
        }
    }

    private sealed class ClientTables : Singleton<ClientTables>
    {
        public ConfigDataMgr Tables { get; } = new() { Localize = key => Localize(key) };
    }
}
