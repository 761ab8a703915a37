/*
 * Plays through promotions and crafting on the screens, as a player would, and then compares the
 * hero, the items and the texts. A typical test opens a hero, sets the items the player owns, and
 * taps from the hero page to the equipment screen, which shows the promotion offer, the missing
 * items, a single slot or the crafting view. Requests are answered by a server, so tests wait for
 * the result before they check it. Values to compare are read before the action, because it
 * changes the hero and the screen.
 */
using System.Text.RegularExpressions;
using Common;
using Develop;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>Tests of crafting equipment, and of promotions, which use it up.</summary>
[Collection("Game")]
public sealed class HeroEquipmentTests : HeroScreens
{
    /// <summary>
    /// Looked up at each use, so a test that closes and reopens the screen doesn't hold on to an
    /// old panel.
    /// </summary>
    private static UI_EquipmentPanel Screen => Panel<UI_EquipmentPanel>(ComDef.DevelopEquipmentUITask);
    private static UI_EquipmentCompose Crafting => Screen.m_EquipmentCompose;

    [Fact]
    public void Quick_promotion_uses_up_the_listed_items_and_coins()
    {
        HeroDevelopData hero = OpenHero(2005);
        Assert.Equal("quality", HeroPage.m_InformationPanel.m_next.SelectedPage);
        Tap(HeroPage.m_InformationPanel.m_BtnQualityUp);
        UI_CanQuickQualityUp offer = Screen.m_CanQuickQualityUp;
        // Stores how many of each item must remain, for example 3 if the player owns 5 and the
        // cell shows 2. ToDictionary throws if two cells show the same item, so an item needed in
        // several slots must be listed once with its total.
        Dictionary<int, int> itemsAfterwards = offer.m_ItemList.Children.Cast<UI_ItemCell>()
            .ToDictionary(cell => cell._configId, cell => CountItem(cell._configId) - ReadNumber(cell.m_Count));
        // Assert.All passes on an empty collection, so without this check the comparison below
        // could succeed without testing anything.
        Assert.NotEmpty(itemsAfterwards);
        string description = PlainText(offer.m_WarningTips);

        BuyWithCoins(offer.m_BtnQualityUp, offer.m_Price, () => hero.m_Quality == 1);
        Assert.All(itemsAfterwards, item => Assert.Equal(item.Value, CountItem(item.Key)));
        // The text was read before the promotion but has to name the level limit that applies
        // after it.
        Assert.Contains($"{hero.m_TopLevel}", description);
        Assert.Contains("draug", description);
        Assert.Equal(EMDraugLockState.NeedUnlock, hero.m_HeroDraugList[1].m_UnlockState);
    }

    [Fact]
    public void Promotion_ends_with_a_summary_and_new_equipment_slots()
    {
        HeroDevelopData hero = OpenHero(2005);
        // The values have the order of the summary rows: power first, then the main attributes.
        // They must be read before the tap, because the promotion changes this same hero object.
        long[] before = [hero.m_Power, .. GetMainAttributes(hero)];
        Tap(HeroPage.m_InformationPanel.m_BtnQualityUp);
        Tap(Screen.m_CanQuickQualityUp.m_BtnQualityUp);
        WaitUntil(() => UIManager.Instance.IsUIShow(ComDef.QualityStarSuccUITask));
        Game.App.Step(3);
        var summary = Panel<UI_SuccessPanel>(ComDef.QualityStarSuccUITask);
        long[] after = [hero.m_Power, .. GetMainAttributes(hero)];
        UI_BuildingLvUpListItem[] rows = [.. summary.m_ItemList.Children.Cast<UI_BuildingLvUpListItem>()];
        Assert.Equal(["Power", "Attack", "Defense", "Life"], rows.Select(row => row.m_Attribute1.Text));
        Assert.Equal(before, rows.Select(row => (long)ReadNumber(row.m_Before)));
        Assert.Equal(after, rows.Select(row => (long)ReadNumber(row.m_After)));

        Tap(summary.m_PopupBtn);
        Assert.StartsWith("Lv.  1/", HeroPage.m_InformationPanel.m_Level.Text);
        OpenSlot(1);
        Assert.Equal(hero.m_EquipmentList[1].m_Name, Screen.m_EquipmentInfo.m_Name.Text);
        CloseScreen(ComDef.DevelopEquipmentUITask);
        // Once the summary is closed, the page must respond again and move on to another hero.
        Tap(HeroPage.m_BtnRight);
        Assert.NotEqual(hero, HeroPage.Hero);
    }

    [Fact]
    public void Hero_page_cannot_be_used_until_the_server_has_replied_to_a_promotion()
    {
        HeroDevelopData hero = OpenHero(2005);
        Tap(HeroPage.m_InformationPanel.m_BtnQualityUp);
        // No reply arrives inside this block, so the promotion stays pending and the tap on the
        // right button must do nothing. The end of the block lets the server answer, which the
        // wait below depends on.
        using (new ServerSilence(Game.Online.Server))
        {
            Tap(Screen.m_CanQuickQualityUp.m_BtnQualityUp);
            Tap(HeroPage.m_BtnRight);
            Assert.Equal(hero, HeroPage.Hero);
        }
        WaitUntil(() => hero.m_Quality == 1);
    }

    [Fact]
    public void Promotion_button_opens_the_level_up_screen_if_the_hero_level_is_too_low()
    {
        // Fills the slots only in the client's data, so that the level is the requirement still
        // missing. The promotion button then leads to the level screen instead of promoting the
        // hero.
        foreach (EquipmentData slot in OpenHero(2008).m_EquipmentList) slot.m_Equiped = true;
        Tap(HeroPage.m_InformationPanel.m_BtnQualityUp);
        UI_CanQuickQualityUp offer = Screen.m_CanQuickQualityUp;
        Assert.True(offer.m_EquipEnoughTips.VisibleInTree);
        Assert.Equal(0, offer.m_ItemList.ItemCount);
        Tap(offer.m_BtnQualityUp);
        Assert.True(UIManager.Instance.IsUIShow(ComDef.HeroLvUpUITask));
    }

    [Fact]
    public void Promotion_screen_shows_how_to_craft_missing_items()
    {
        OpenHero(2007);
        // Open an equipment slot first. This must not affect the promotion screen.
        OpenSlot(0);
        Tap(Screen.m_EquipmentInfo.m_Btn_Close);
        Tap(HeroPage.m_InformationPanel.m_BtnQualityUp);
        Assert.False(Crafting.VisibleInTree);
        for (int i = 0; i < 2; i++)
        {
            // The second round also proves that cancelling returns to a list that still works.
            OpenMissingItem(i);
            Assert.True(Crafting.VisibleInTree);
            Tap(Crafting.m_BtnCancel);
            Assert.False(Crafting.VisibleInTree);
            Assert.True(Screen.m_NoQuickQualityUp.VisibleInTree);
        }
    }

    [Fact]
    public void Links_to_fights_track_the_total_number_of_a_missing_item()
    {
        Owned.GetHeroEquipmentAllHas(OpenHero(2007), out List<IntInt> missing);
        int item = missing[0].m_Key;
        // The list contains only the shortfall, so the total is that plus the owned number: a
        // shortfall of 3 with 2 owned means 5. The owned number is then set to 1, and the tracker
        // must show 1 and 5, not a new shortfall of 4.
        int needed = missing[0].m_Value + CountItem(item);
        const int owned = 1;
        SetItems(new IntInt(item, owned));
        Tap(HeroPage.m_InformationPanel.m_BtnQualityUp);
        OpenMissingItem(0);

        ((UI_AccessCell)Crafting.m_GetItemList.Item(0)!).m_Goto.Click();
        IntIntInt tracked = PlayerGame.Player.BackPackData.TrackedItem!;
        Assert.Equal((item, owned, needed), (tracked.m_Key1, tracked.m_Key2, tracked.m_Value));
    }

    [Fact]
    public void Promotion_is_offered_as_soon_as_the_player_has_all_required_items()
    {
        OpenHero(2007);
        Tap(HeroPage.m_InformationPanel.m_BtnQualityUp);
        OpenMissingItem(0);
        // The items arrive while the crafting view is open. The screen must switch to the
        // promotion offer by itself, without another tap.
        SetItems([.. ConfigDataMgr.Instance.ItemListConfigs.Value!.Values
            .Where(item => item.Type == (int)ItemBase.ItemType.EquipPart).Select(item => new IntInt(item.ItemID, 300))]);
        Assert.False(Crafting.VisibleInTree);
        Assert.True(Screen.m_CanQuickQualityUp.VisibleInTree);

        Tap(Screen.m_CanQuickQualityUp.m_Btn_Close);
        OpenSlot(0);
        Assert.True(Screen.m_EquipmentInfo.VisibleInTree);
    }

    [Fact]
    public void Promotion_screen_forgets_the_missing_items_of_the_previous_hero()
    {
        OpenHero(2007);
        Tap(HeroPage.m_InformationPanel.m_BtnQualityUp);
        OpenMissingItem(0);
        // Closes the screen while the crafting view is still open, so that its state could carry
        // over to the next hero.
        CloseScreen(ComDef.DevelopEquipmentUITask);
        Tap(HeroPage.m_BtnBack);

        // The player has all items for promoting this hero.
        OpenHero(2008);
        Tap(HeroPage.m_InformationPanel.m_BtnQualityUp);
        Assert.True(Screen.m_CanQuickQualityUp.VisibleInTree);
        Assert.False(Crafting.VisibleInTree);
    }

    [Fact]
    public void Item_can_be_crafted_for_the_price_shown_and_then_equipped()
    {
        HeroDevelopData hero = OpenHero(2007);
        EquipmentData slot = hero.m_EquipmentList[2];
        GiveIngredients(slot);
        OpenSlot(2);
        Craft(slot);
        // GiveIngredients gave one more than needed, so a remainder of 1 proves that crafting took
        // exactly the required number.
        Assert.All(slot.m_ComposeList, ingredient => Assert.Equal(1, CountItem(ingredient.m_Key)));

        int power = hero.m_Power;
        long[] before = GetMainAttributes(hero);
        // Read before the tap, because equipping closes the screen. The bonuses must be listed in
        // the order of the main attributes, and attributes that don't change are left out of the
        // comparison.
        MatchCollection shownBonuses = Regex.Matches(PlainText(Screen.m_EquipmentInfo.m_PropDesc), @"\d+");
        Tap(Screen.m_EquipmentInfo.m_BtnEquip);
        WaitUntil(() => slot.m_Equiped);
        Assert.False(UIManager.Instance.IsUIShow(ComDef.DevelopEquipmentUITask));
        Assert.InRange(hero.m_Power, power + 1, int.MaxValue);
        IEnumerable<long> gains = GetMainAttributes(hero).Zip(before, (now, then) => now - then);
        Assert.Equal(shownBonuses.Select(bonus => long.Parse(bonus.Value)), gains.Where(gain => gain != 0));
    }

    [Fact]
    public void Rapid_taps_do_not_accidentally_craft_another_copy()
    {
        EquipmentData slot = OpenHero(2007).m_EquipmentList[2];
        // Enough for three copies, so a second one wouldn't fail merely for lack of ingredients.
        SetItems([.. slot.m_ComposeList.Select(ingredient => new IntInt(ingredient.m_Key, ingredient.m_Value * 3))]);
        OpenSlot(2);
        Tap(Screen.m_EquipmentInfo.m_BtnCompose);
        (float x, float y) = Crafting.m_BtnCompose.LocalToGlobal(60, 36);
        // The position was calculated once, so the taps keep hitting the same point even if
        // another button appears there after the first craft.
        for (int i = 0; i < 12; i++) Game.App.Click(x, y).Step(0.25);
        Assert.Equal(1, CountItem(slot.m_EquipmentID));
    }

    [Fact]
    public void Item_can_be_crafted_along_with_its_missing_components()
    {
        HeroDevelopData hero = OpenHero(2007);
        GiveIngredients(hero.m_EquipmentList[2]);
        OpenSlot(2);
        Craft(hero.m_EquipmentList[2]);
        Game.App.Step(2);
        CloseScreen(ComDef.DevelopEquipmentUITask);

        EquipmentData slot = hero.m_EquipmentList[1];
        // The direct ingredients are removed first, then the player gets just the items that quick
        // crafting lists for one copy. In the reverse order, the zeros could erase items from that
        // list.
        SetItems([.. slot.m_ComposeList.Select(ingredient => new IntInt(ingredient.m_Key, 0))]);
        SetItems([.. Owned.GetQuickComposeEquipments(slot.m_EquipmentID, 1, out _)]);
        OpenSlot(1);
        Tap(Screen.m_EquipmentInfo.m_BtnCompose);
        BuyWithCoins(Crafting.m_BtnQuickCompose, Crafting.m_Price, () => CountItem(slot.m_EquipmentID) == 1);
    }

    [Fact]
    public void Tapping_an_ingredient_opens_its_own_recipe()
    {
        EquipmentData slot = OpenHero(2007).m_EquipmentList[2];
        GiveIngredients(slot);
        OpenSlot(2);
        Tap(Screen.m_EquipmentInfo.m_BtnCompose);
        // For an ingredient that is needed twice, the player has 3, and the cell shows 3/2.
        Assert.Equal(
            slot.m_ComposeList.Select(ingredient => $"{ingredient.m_Value + 1}/{ingredient.m_Value}"),
            Crafting.m_ComposeItemList.Children.Select(row => PlainText(((UI_ComposeEquipItem)row).m_ItemCell.m_Count)));

        // The guide list is the path through the recipes. It grows to two entries for the
        // ingredient, and a tap on the first entry goes back and drops the second.
        Tap(((UI_ComposeEquipItem)Crafting.m_ComposeItemList.Item(0)!).m_ItemCell.m_BtnBG);
        Assert.Equal(2, Crafting.m_GuideItemList.ItemCount);
        Tap(((UI_ItemCell)Crafting.m_GuideItemList.Item(0)!).m_BtnBG);
        Assert.Equal(1, Crafting.m_GuideItemList.ItemCount);
    }

    [Fact]
    public void Item_cannot_be_equipped_in_a_filled_slot()
    {
        EquipmentData slot = OpenHero(2007).m_EquipmentList[2];
        // The player also gets the item below, so the filled slot is the reason for hiding the
        // button, not a missing item.
        slot.m_Equiped = true;
        SetItems(new IntInt(slot.m_EquipmentID, 1));
        OpenSlot(2);
        Assert.False(Screen.m_EquipmentInfo.m_BtnEquip.VisibleInTree);
        Assert.True(Screen.m_EquipmentInfo.m_BtnConfirm.VisibleInTree);
    }

    /// <summary>
    /// The index starts at 0 and matches m_EquipmentList. The hero page must be open.
    /// </summary>
    private void OpenSlot(int index) => Tap(HeroPage.GetEquipmentSlot(index)!.m_EquipmengIcon);

    /// <summary>
    /// The index refers to the list of missing items, not to the slots, so the hero must lack at
    /// least index + 1 different items.
    /// </summary>
    private void OpenMissingItem(int index) =>
        Tap(((UI_ItemCell)Screen.m_NoQuickQualityUp.m_ItemList.Item(index)!).m_BtnBG);

    /// <summary>Gives the player one more of each ingredient than the item needs.</summary>
    private void GiveIngredients(EquipmentData slot) =>
        SetItems([.. slot.m_ComposeList.Select(ingredient => new IntInt(ingredient.m_Key, ingredient.m_Value + 1))]);

    /// <summary>
    /// Starts from the open view of a slot and ends when its item can be equipped. The player must
    /// own no copy beforehand, since the count has to be exactly 1 afterwards.
    /// </summary>
    private void Craft(EquipmentData slot)
    {
        Tap(Screen.m_EquipmentInfo.m_BtnCompose);
        BuyWithCoins(Crafting.m_BtnCompose, Crafting.m_Price, () => Screen.m_EquipmentInfo.m_BtnEquip.Enabled);
        Assert.Equal(1, CountItem(slot.m_EquipmentID));
    }
}
