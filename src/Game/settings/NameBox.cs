/*
 * Handles two text-entry dialogs: one changes the player's name, the other redeems a gift code. In
 * the name dialog, Refresh has to run before the player confirms, because it sets the price that
 * decides whether submitting the text is enough and whether the balance suffices. Sending a new
 * name doesn't close that dialog; the refresh-name event does.
 */
namespace Set;

public partial class UI_NameModify : IClosablePanel
{
    private int _price;

    private static UserBase User => PlayerContext.UserBase;
    private static ConfigDataMgr Config => ConfigDataMgr.Instance;

    public void Init(Action close)
    {
        m_closeButton.Clicked.Set(close);
        m_Sure.Clicked.Set(OnClickConfirm);
        m_Enter.Submitted.Set(() =>
        {
            // If the new name costs diamonds, require a click on the button that shows the price.
            if (_price == 0)
                OnClickConfirm();
            else
                m_Enter.Unfocus();
        });
        m_Enter.Placeholder = Localize(Texts.EnterANewName);
        EventManager.AddListener(EventNameConstant.EventOnRefreshName, _ => close(), Scope);
    }

    /// <summary>Shows the player's current name, and how much it costs to change it.</summary>
    public void Refresh()
    {
        // The first change is free: while NicknameUpdateNum is 0 the price is 0, and after that
        // it's the configured coefficient.
        _price = User.NicknameUpdateNum == 0 ? 0 : Config.GetCoefficient("PlayerRenameConsume");
        m_Get.Visible = _price == 0;
        m_Pay.Visible = _price > 0;
        m_Pay.m_Number.Text = $"{_price}";
        m_Enter.PlainText = User.Nickname ?? "";
    }

    public static int GetStringCount(string text) => NameRules.GetLength(text);

    private void OnClickConfirm()
    {
        string name = m_Enter.Text.Trim();
        bool isForbidden = Config.CheckDirtyWords(name) || name.Contains('.');
        // The first matching check wins. The unchanged name is tested first, so it closes the
        // dialog without a request or a charge, even if it would fail the word or length rules.
        if (name == User.Nickname)
        {
            // The player has confirmed the current name, so there's nothing to change.
            m_closeButton.Click();
        }
        else if (isForbidden)
        {
            TipsUtil.OpenTips(Texts.WordsNotAllowed);
            // Puts the filtered name in the box for the player to edit and confirm again; nothing
            // is sent yet.
            m_Enter.PlainText = Config.ReplaceDirtyWords(name);
        }
        else if (!NameRules.IsValid(name))
        {
            TipsUtil.OpenTips(Texts.PlayerNameLength);
        }
        else if (_price > User.Diamond)
        {
            TipsUtil.OpenTips(Texts.NotEnoughDiamondsForName);
        }
        else
        {
            PlayerContext.Instance.InfoSettingData.ChangeName(name);
        }
    }
}

public partial class UI_GiftBag
{
    public void Refresh() => m_Enter.PlainText = "";

    protected override void OnBuilt()
    {
        m_closeButton.Clicked.Set(Hide);
        m_Sure.Clicked.Set(OnClickConfirm);
        m_Enter.Submitted.Set(OnClickConfirm);
    }

    private void Hide() => Visible = false;

    private void OnClickConfirm()
    {
        Hide();
        PlayerContext.Instance.InfoSettingData.GetCdKeyReward(m_Enter.Text);
    }
}
