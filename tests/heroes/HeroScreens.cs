using System.Text.RegularExpressions;
using Common;
using Develop;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>A player with heroes and soldiers, and with everything needed to improve them.</summary>
public abstract class HeroScreens : IDisposable
{
    protected MainScreenGame Game { get; } = new(game =>
    {
        game.Save.User.level = 30;
        foreach (int role in (int[])[2005, 2006, 2007, 2008]) game.GiveHero(role);
        foreach (Hero hero in game.Save.Heroes.Where(hero => hero.mHeroId is 2006 or 2007))
        {
            hero.qualityLevel = 3;
            hero.level = 10;
        }
        // Level 10 is the maximum at the first quality.
        game.Save.Heroes.Find(hero => hero.mHeroId == 2005)!.level = 10;
        game.Give(CURRENCY_TYPE.CURRENCY_TYPE_MONEY, 1_000_000);
        game.Give(CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND, 1000);
        game.Give(CURRENCY_TYPE.CURRENCY_TYPE_RINSE_POINTS, 1000);
        foreach (ItemListConfig item in game.Config.ItemListConfigs.Value!.Values)
        {
            bool givesExp = item.HeroExp > 0 || item.DraugExp > 0;
            bool isFragment = item.Type == (int)ItemBase.ItemType.HeroPart;
            if (givesExp || isFragment || item.ItemID == ProgressionRules.InheritanceCard) game.GiveItem(item.ItemID, 300);
        }
        foreach (int soldier in game.Config.SoldierListConfigs.Value!.Keys.Take(2)) game.GiveSoldier(soldier, 3);
    });

    protected static DevelopDataMgr Owned => PlayerGame.Roster;
    protected UI_TeamPanel HeroList => Panel<UI_TeamPanel>(ComDef.DevelopUITask);
    protected UI_HeroInfoPanel HeroPage => Panel<UI_HeroInfoPanel>(ComDef.HeroInfoUITask);

    protected HeroScreens()
    {
        UIManager.Instance.Open(ComDef.DevelopUITask, push: true);
        Game.App.Step(0.8);
    }

    public void Dispose() => Game.Dispose();

    protected HeroDevelopData OpenHero(int role)
    {
        Tap(HeroList.ScrollToHero(role)!);
        return HeroPage.Hero!;
    }

    /// <summary>Changes a hero on the server and in the client.</summary>
    protected void EditHero(HeroDevelopData hero, Action<Hero> change)
    {
        Hero saved = null!;
        Game.Online.Server.Edit(game =>
        {
            saved = game.FindHero(hero.m_Uid)!;
            change(saved);
        });
        hero.UpdateHero(saved);
        RefreshScreens();
    }

    protected void RefreshScreens()
    {
        UIManager.ScheduleRefresh();
        Game.App.Step();
    }

    protected void CloseScreen(string name)
    {
        UIManager.Instance.CloseUI(name);
        Game.App.Step(0.8);
    }

    /// <summary>Closes the list of an item's sources, and returns the item's ID.</summary>
    protected int CloseItemSources()
    {
        Assert.True(UIManager.Instance.IsUIShow(ComDef.GetItemUITask));
        int item = Panel<UI_AccessPanel>(ComDef.GetItemUITask).m_itemcell._configId;
        CloseScreen(ComDef.GetItemUITask);
        return item;
    }

    /// <summary>Sets how many of the given items the player has.</summary>
    protected void SetItems(params IntInt[] items)
    {
        Game.Online.Server.Edit(game =>
        {
            foreach (IntInt item in items)
            {
                game.Save.Items.RemoveAll(held => held.configId == item.m_Key);
                game.GiveItem(item.m_Key, item.m_Value);
            }
        });
        Game.Online.Send<Server.GetItemListReply>(new Client.ClientMessage { getItemList = new() });
        Game.App.Step();
    }

    /// <summary>
    /// Taps a button for something that costs coins. Checks that a player without coins sees where to get some, and that a player
    /// with enough coins pays the price shown.
    /// </summary>
    protected void BuyWithCoins(Node button, Text price, Func<bool> isDone)
    {
        string shownPrice = PlainText(price);
        int coins = PlayerContext.UserBase.Coin;
        SetCoins(0);
        Tap(button);
        Assert.Equal((int)CURRENCY_TYPE.CURRENCY_TYPE_MONEY, CloseItemSources());
        Assert.False(isDone());

        // Leave the player with exactly as many coins as the price.
        SetCoins(int.TryParse(shownPrice, out int enough) ? enough : coins);
        Tap(button);
        WaitUntil(isDone);
        Assert.Equal(CityUtil.GetFixedResourcesNum(coins - PlayerContext.UserBase.Coin), shownPrice);
    }

    /// <summary>Changes the player's coins in the client, but not on the server.</summary>
    protected static void SetCoins(int coins) =>
        PlayerGame.Player.UpdateCurrency4Server(new Currency { type = CURRENCY_TYPE.CURRENCY_TYPE_MONEY, num = coins });

    protected static string PlainText(Text text) => Regex.Replace(text.Text, @"\[.*?\]", "");

    protected static int ReadNumber(Text text) => int.Parse(Regex.Match(PlainText(text), @"\d+").Value);

    protected static int CountItem(int configId) => PlayerGame.Player.GetItemNumByConfigID(configId);

    /// <summary>The hero's attack, defense and life.</summary>
    protected static long[] GetMainAttributes(HeroDevelopData hero) =>
        [.. HeroDevelopData.MainTypes.Select(type => hero.GetPorp(type)!._value)];

    protected static RoleDraugListConfig GetDraugWithStars(int stars) =>
        ConfigDataMgr.Instance.RoleDraugListConfigs.Value!.Values.First(draug => draug.Star == stars);

    protected static void MoveSlider(Slider slider, int value)
    {
        slider.Value = value;
        slider.Changed.Raise(slider);
    }

    protected void WaitUntil(Func<bool> condition) => Game.Online.WaitUntil(condition);

    protected void Tap(Node node)
    {
        Game.Tap(node);
        Game.App.Step(0.8);
    }
}
