namespace VelkGame;

/// <summary>The client's half of <see cref="ItemBase"/>.</summary>
public static class ItemBaseClient
{
    extension(ItemBase)
    {
        /// <summary>Makes an item; null, and an error in the log, for an id that no row has.</summary>
        public static ItemBase? CreateItem(int instanceId, int configId, int count)
        {
            if (ConfigDataMgr.Instance.GetItemListConfig(configId) is not { } config)
            {
                Debug.LogError($"ItemListConfig表中id={configId}的配置不存在");
                return null;
            }
            bool isCard = config.Type is (int)ItemBase.ItemType.Hero or (int)ItemBase.ItemType.Soldier;
            return new ItemBase(instanceId, isCard ? config.ItemID : configId, count, config);
        }
    }
}
