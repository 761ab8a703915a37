/*
 * Fills in avatars, VIP levels, alliance flags and member counts, keeping no state. A row class
 * implements the interfaces and calls ShowAvatar and ShowVip on itself, as
 * UI_AllianceApplyToJoinItem does.
 */
using Common;

namespace UIPrefab;

/// <summary>Controls that show a player's avatar.</summary>
internal interface IMemberAvatar
{
    Image m_MemberHeadIcon { get; }
    Image m_MemberHeadBox { get; }
}

/// <summary>Controls for the digits of a VIP level.</summary>
internal interface IVipDigits
{
    Image m_VipLevel1 { get; }
    Image m_VipLevel2 { get; }
}

internal static class MemberControls
{
    public static void ShowAvatar(this IMemberAvatar row, int avatar, int frame)
    {
        // An ID of 0 or less clears the icon, so a row shown again doesn't keep the previous
        // player's picture.
        row.m_MemberHeadIcon.Icon = avatar > 0 ? PathUtil.GetHeadIconById(avatar) : "";
        row.m_MemberHeadBox.Icon = frame > 0 ? PathUtil.GetHeadIconById(frame) : "";
    }

    public static void ShowVip(this IVipDigits row, int level)
    {
        string digits = $"{level}";
        bool hasSecondDigit = digits.Length > 1;
        // Level 12 shows "1" and "2"; level 7 shows "7" and hides the second image.
        row.m_VipLevel1.Icon = PathUtil.GetCommonIconURL(digits[..1]);
        row.m_VipLevel2.Visible = hasSecondDigit;
        if (hasSecondDigit)
            row.m_VipLevel2.Icon = PathUtil.GetCommonIconURL(digits[1..2]);
    }

    /// <summary>Shows an alliance's flag and language.</summary>
    public static void ShowFlag(this Alliance alliance, Image background, Image symbol, Image language)
    {
        background.Icon = PathUtil.GetAllianceFlagBg(alliance.flagBG);
        // With ID 0, the symbol is hidden and its icon is left unchanged.
        symbol.Visible = alliance.flagDP != 0;
        if (symbol.Visible)
            symbol.Icon = PathUtil.GetAllianceFlagIcon(alliance.flagDP);

        language.Visible = alliance.allianceflag != 0;
        if (language.Visible)
            language.Icon = PathUtil.GetLanguageIconById(alliance.allianceflag);
    }

    /// <summary>
    /// AcceptAll checks against the same limit. With a limit of 50, 12 members give "12/50".
    /// </summary>
    public static string FormatMemberCount(int count) => $"{count}/{ConfigDataMgr.Instance.AllianceMemberTop}";
}
