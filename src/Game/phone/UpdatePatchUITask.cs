using Common;

namespace VelkGame;

/// <summary>
/// A pop-up that shows new players the progress of the game data download. It closes when the download is finished.
/// </summary>
[Screen(ComDef.UpdatePatchUI, Order = 2)]
public sealed class UpdatePatchUITask(string name) : PanelTask<UI_PopUpPanel>(name)
{
    protected override void StartUpdateView()
    {
        panel.Show(GetClassParam<PopUpPanelParams>("params") ?? new());
        ShowProgress();
    }

    protected override void OnTick()
    {
        if (State != TaskState.Running || !m_GOCreated) return;

        if (PlatformTools.Updater.Code == IPatchUpdater.NothingToDo)
            Close();
        else
            ShowProgress();
    }

    private void ShowProgress() =>
        panel.m_msg.Text = $"{Localize(Texts.DownloadingNewGameData)} \n {PlatformTools.Updater.Description}";
}

public static partial class PopUpUtil
{
    public static void OpenPatchPopUp(string title) => UIManager.Instance.Open(ComDef.UpdatePatchUI, push: false,
        ("params", new PopUpPanelParams { Title = title, StyleType = MessageBoxStyleType.None }));
}
