/*
 * Fills the cards, icons and page header for heroes, soldiers and draugs from their data objects.
 * The widgets hold only constants of their own: what they show lives in their child nodes, and
 * each call sets it again. A card may have shown something else before, so the methods also hide
 * or clear what the new item doesn't use. Where one method builds on another, the general one runs
 * first and the special case then overrides parts of it.
 */
using Common;

namespace Develop;

public partial class UI_QualityIcon
{
    /// <summary>
    /// Both limits are inclusive: quality 4 has no glow, 5 to 8 get the weaker effect, and 9 or
    /// more the brighter one.
    /// </summary>
    private const int MinGlowingQuality = 5, MinBrightGlowQuality = 9;

    /// <param name="quality">The quality, or a negative number for none.</param>
    public void SetQuality(int quality, bool glows = true)
    {
        m_Quality.Visible = m_EffctQuality.Visible = quality >= 0;
        // The node of the effect is already hidden here, so the old picture and effect can stay as
        // they are.
        if (quality < 0) return;

        m_Quality.Url = PathUtil.GetQualityURL(quality);
        if (glows && quality >= MinGlowingQuality)
        {
            string effect = quality >= MinBrightGlowQuality ? "fx_UI_card_lv_D" : "fx_UI_card_lv_G";
            FXManager.ShowEffectAtPackage(effect, m_EffctQuality, scale: 0.53f);
        }
        else
        {
            // A card that showed a glowing quality before would otherwise keep its effect.
            FXManager.HideEffectAtPackage(m_EffctQuality);
        }
    }
}

public partial class UI_HeroCard
{
    private const float CardY = 6;

    /// <summary>Shows one of the player's heroes.</summary>
    public void Refresh(HeroDevelopData hero, Action<HeroDevelopData> onOpen)
    {
        UpdateOwnedControls(isOwned: true);
        // The same card may have shown a hero ready to compose, whose effect must not remain on an
        // owned one.
        FXManager.HideEffectAtPackage(m_HeroCard.m_Eff);
        m_HeroCard.ShowOwned(hero);
        m_Name.Text = hero.m_Name;
        m_HeroCard.Clicked.Set(() => onOpen(hero));
    }

    /// <summary>Shows a hero that the player doesn't have yet, and how many of the hero's fragments the player has.</summary>
    public void Refresh(NotOwnedHeroData hero, Action<NotOwnedHeroData> onOpen, Action<NotOwnedHeroData> onCompose)
    {
        UpdateOwnedControls(isOwned: false);
        // A temporary hero with uid 0, built from the configuration alone, lets the ordinary card
        // code draw the picture. The lines below replace the quality, level, mask and badge, so
        // they must stay after this call.
        m_HeroCard.Refresh(new HeroDevelopData(uid: 0, hero.m_Config, HeroOwner.Player));
        // A negative number hides the quality.
        m_HeroCard.UpdateQuality(-1);
        m_HeroCard.m_Level.Text = "";
        // The mask covers the card only while fragments are missing. With 60 needed, it shows at
        // 59 and disappears at 60.
        m_HeroCard.m_NoHeroMask.Visible = !hero.m_CanCompose;
        m_HeroCard.m_Red.Visible = false;
        ShowFragments(hero);

        m_BtnCompose.Visible = hero.m_CanCompose;
        if (hero.m_CanCompose) FXManager.ShowEffectAtPackage("fx_ui_card_2", m_HeroCard.m_Eff, scale: 1.8f);
        else FXManager.HideEffectAtPackage(m_HeroCard.m_Eff);

        m_BtnCompose.Clicked.Set(() => onCompose(hero));
        // Once there are enough fragments, tapping the card does the same as the compose button.
        // Until then it opens the hero.
        m_HeroCard.Clicked.Set(() =>
        {
            if (hero.m_CanCompose) onCompose(hero);
            else onOpen(hero);
        });
    }

    private void ShowFragments(NotOwnedHeroData hero)
    {
        m_FragmentProgress.Max = 1;
        // The bar runs from 0 to 1, so 15 of 60 fragments give 0.25, and a surplus stays at 1. The
        // cast prevents integer division, which would give 0 for each incomplete count. A total of
        // 0 counts as full and avoids dividing by zero.
        m_FragmentProgress.Value = hero.m_TotalNum > 0 ? Math.Min((double)hero.m_Num / hero.m_TotalNum, 1) : 1;
        m_FragmentProgress.m_num.Text = $"{hero.m_Num}/{hero.m_TotalNum}";
        m_FragmentProgress.Visible = m_BtnGetFragment.Visible = !hero.m_CanCompose;
        // Passes the total needed, not the number still missing.
        m_BtnGetFragment.Clicked.Set(
            () => PlayerContext.Instance.developModel.OpenGetItem(hero.m_Config.FragmentID, hero.m_TotalNum));
    }

    private void UpdateOwnedControls(bool isOwned)
    {
        m_NoHeroGroup.Visible = !isOwned;
        m_Name.Visible = isOwned;
        // Puts the card at the same height whether the hero is owned or not.
        m_HeroCard.Y = CardY;
    }
}

public partial class UI_SoldierCard
{
    public void Refresh(SoldierDevelopData soldier, Action<SoldierDevelopData> onOpen)
    {
        UI_SoldierIcon icon = m_SoldierCard;
        icon.m_ElementBG.Url = PathUtil.GetCommonIconURL("ElementBG" + soldier.m_Element);
        icon.m_Icon.Url = PathUtil.GetCommonIconURL(soldier.m_HeadSprite);
        icon.m_Element.Url = ElementLook.GetFrame(soldier.m_Element);
        icon.m_Rating.Url = PathUtil.GetSSRURL(soldier.m_Rating + "_l");
        icon.m_Level.Text = $"{soldier.m_Level}";
        icon.m_StarList.ShowStars(soldier.m_Stars);
        icon.m_NewGroup.Visible = false;
        icon.m_TeamGroup.Visible = soldier.m_FormationList.Count > 0;
        icon.m_Team.Text = DevelopTexts.FormatTeamNumbers(soldier.m_FormationList);
        // NeedPointState is false for a soldier outside a team, so the badge appears only together
        // with the team group.
        icon.m_Red.Visible = soldier.NeedPointState;
        icon.Clicked.Set(() => onOpen(soldier));

        icon.m_PorpList.ShowBonuses<UI_SoldierCardPropItem>(soldier, (row, picture, text) =>
        {
            StaticUtil.SetPropertIcon_path(row.m_Icon, picture, soldier.m_Element);
            row.m_Value.Text = text;
        });
    }
}

public partial class UI_SoldierCardSmall
{
    /// <param name="onTap">Called when the card is tapped; null if it can't be tapped.</param>
    public void Refresh(SoldierDevelopData soldier, Action? onTap = null)
    {
        m_ElementBG.Url = PathUtil.GetCommonIconURL("ElementBG" + soldier.m_Element);
        m_Icon.Url = PathUtil.GetCommonIconURL(soldier.m_HeadSprite);
        m_Element.Url = ElementLook.GetFrame(soldier.m_Element);
        m_Rating.Url = PathUtil.GetSSRURL(soldier.m_Rating + "_l");
        m_Level.Text = $"{soldier.m_Level}";
        m_StarList.ShowStars(soldier.m_Stars);
        m_Mark.Visible = false;
        // Without a callback the button ignores taps. The handler below is still replaced, so a
        // reused card can't call the callback of an earlier soldier.
        m_BtnBG.Touchable = onTap != null;
        m_BtnBG.Clicked.Set(() => onTap?.Invoke());
    }
}

/// <summary>The top of a hero's or soldier's page, with its name, element, rating and stars.</summary>
public partial class UI_HeroAttribute
{
    protected override void OnBuilt()
    {
        // These handlers don't depend on the hero or soldier shown, so they are added once when
        // the header is built, not in Show.
        m_BtnTest.Clicked.Add(() => OpenHelp(Texts.FightElements, Texts.ElementsHelp, m_BtnTest));
        m_Rating.Clicked.Add(() => OpenHelp(Texts.TeamRating, Texts.TeamRatingHelp, m_Rating));

        static void OpenHelp(string title, string text, Node target) =>
            TipsUtil.OpenStringTips(title, text, number: null, fromPackage: false, bdownward: true, target);
    }

    public void Show(HeroDevelopData hero)
    {
        m_kind.SelectedPage = "hero";
        Show(hero.m_Name, hero.m_Rating, hero.m_Element, hero.m_Stars, hero.m_Quality);
        // The quality number is used directly as the page index, so the pages of this controller
        // must be in the order of the quality numbers.
        m_QualityName.m_quality.SelectedIndex = hero.m_Quality;
    }

    public void Show(SoldierDevelopData soldier)
    {
        m_kind.SelectedPage = "soldier";
        // Soldiers have no quality here: -1 makes SetQuality hide both the icon and its glow.
        Show(soldier.m_Name, soldier.m_Rating, soldier.m_Element, soldier.m_Stars, quality: -1);
    }

    private void Show(string name, int rating, int element, int stars, int quality)
    {
        m_Name.Text = name;
        m_Rating.Url = PathUtil.GetSSRURL(rating + "_l");
        m_Element.Url = ElementLook.GetIcon(element);
        m_Quality.SetQuality(quality);
        m_StarList.ShowStars(stars);
    }
}

public partial class UI_DraugCell
{
    /// <summary>Shows the picture and stars of a draug that isn't in a slot.</summary>
    public void Refresh(string icon, int stars, bool isSpecial = false)
    {
        UI_DraugIcon cell = m_DraugIcon;
        cell.m_Icon.Url = PathUtil.GetCommonIconURL(icon);
        cell.m_StarList.ShowStars(stars);
        cell.m_SpecialGroup.Visible = isSpecial;
        // Sets the visibility of these parts explicitly, because the overload for slots may have
        // hidden or shown them on the same cell.
        cell.m_Icon.Visible = cell.m_StarList.Visible = true;
        cell.m_Lock.Visible = cell.m_DraugLV.Visible = cell.m_Mark.Visible = cell.m_Name.Visible = false;
        cell.m_CanUnlock.Visible = cell.m_UnlockTips.Visible = false;
    }

    /// <summary>Shows a hero's draug slot: either the draug and its level, or how to unlock the slot.</summary>
    public void Refresh(HeroDraugData slot)
    {
        // Must come first: it shows the icon and stars and hides the lock, level and unlock hints.
        // The lines below then set those again for the slot's state, while the mark and name stay
        // hidden.
        Refresh(slot.m_Icon, slot.m_DraugStar, slot.m_IsSpecial);

        UI_DraugIcon cell = m_DraugIcon;
        // An Unlocked slot shows icon, stars and level. The other states show the lock instead,
        // with the m_CanUnlock sign for NeedUnlock or the requirement text for Locked.
        bool isFilled = slot.m_UnlockState == EMDraugLockState.Unlocked;
        cell.m_Icon.Visible = cell.m_StarList.Visible = cell.m_DraugLV.Visible = isFilled;
        cell.m_DraugLV.Text = $"{slot.m_Level}";

        cell.m_Lock.Visible = !isFilled;
        cell.m_CanUnlock.Visible = slot.m_UnlockState == EMDraugLockState.NeedUnlock;
        cell.m_UnlockTips.Visible = slot.m_UnlockState == EMDraugLockState.Locked;
        cell.m_UnlockTips.Text = DevelopTexts.DescribeUnlockRequirement(slot);
    }
}
