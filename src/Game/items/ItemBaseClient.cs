namespace VelkGame;

/// <summary>The client's part of <see cref="ItemBase"/>.</summary>
public static class ItemBaseClient
{
    extension(ItemBase)
    {
        /// <summary>Creates an item. If the tables don't contain the ID, logs an error and returns null.</summary>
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
