using Common;

namespace VelkGame
{
    /// <summary>Base class for result screens. The content appears after the banner's animation.</summary>
    public abstract class FightResultUITask<TPanel>(string name, string sound) : PanelTask<TPanel>(name)
        where TPanel : Component, ILayout<TPanel>
    {
        // The banner's animation makes the content visible, even if the screen has been closed in the meantime.
        protected override void OnOpened() => panel.ShowContent(false);

        protected override void StartUpdateView() => SoundManager.Instance.Play2DSound(sound);

        protected override void OnPause()
        {
            if (m_GOCreated) panel.Child(FightResult.Statistics)?.Dispose();
            base.OnPause();
        }
    }

    /// <summary>Helpers for the result screens.</summary>
    internal static class FightResult
    {
        public const string Statistics = "Statistics";

        /// <summary>Shows or hides everything except the banner and the background.</summary>
        public static void ShowContent(this Component screen, bool shown)
        {
            foreach (Node child in screen.Children)
                if (child.Name is not ("Wings" or "Anywhere" or Statistics)) child.Visible = shown;
        }

        public static void ShowPlayer(this UI_SimpleHead head) =>
            head.Show(PlayerContext.UserBase.Avatar, PlayerContext.UserBase.AvatarFrame, PlayerContext.UserBase.Level);

        /// <summary>Opens the statistics of the fight on top of its result.</summary>
        public static void OpenStatistics(this Component screen)
        {
            var statistics = Fight.UI_Statistics.CreateInstance();
            statistics.Name = Statistics;
            screen.Add(statistics);
            statistics.Refresh();
        }

        /// <summary>Leaves the fight and closes its result screen.</summary>
        public static void Leave(string task)
        {
            FightUtil.FightContr.ExitFight(false);
            UIManager.Instance.CloseUI(task);
        }
    }
}

namespace Common
{
    public partial class UI_WinStar
    {
        private Effect? _burst;

        protected override void OnBuilt() => m_WinStar.SetHook("landed", () => Land(null));

        /// <summary>Plays the animation of a new star.</summary>
        /// <param name="landed">Called when the star reaches its place.</param>
        public void Win(Action landed)
        {
            m_WinStar.SetHook("landed", () => Land(landed));
            m_WinStar.Play();
        }

        /// <summary>Shows a star that was earned earlier, without an animation.</summary>
        public void Stay() => m_WinStar.SetPose(m_WinStar.TotalTime);

        /// <summary>Hides the star again.</summary>
        public void Reset()
        {
            m_WinStar.Stop(toEnd: false);
            m_WinStar.SetPose(0);
            _burst?.Dispose();
        }

        private void Land(Action? landed)
        {
            _burst = Effect.Show(this, "fx_star", Width / 2, Height / 2, 1.4f);
            landed?.Invoke();
        }
    }

    public partial class UI_RewardBoard
    {
        protected override void OnBuilt() => m_CloseGray.m_Text.Text = Texts.Claimed;
    }
}
