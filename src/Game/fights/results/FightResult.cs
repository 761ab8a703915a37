using Common;

namespace VelkGame
{
    /// <summary>Base class for result screens. The content appears after the banner's animation.</summary>
    public abstract class FightResultUITask<TPanel>(string name, string sound) : PanelTask<TPanel>(name)
        where TPanel : Component, ILayout<TPanel>
    {
        // Hide the content, which may still be visible from last time, until the banner's animation shows it.
        protected override void OnOpened() => panel.SetContentVisible(false);

        protected override void StartUpdateView() => SoundManager.Instance.Play2DSound(sound);

        protected override void OnPause()
        {
            if (m_GOCreated) panel.Child(FightResult.StatisticsName)?.Dispose();
            base.OnPause();
        }
    }

    /// <summary>Helpers for the result screens.</summary>
    internal static class FightResult
    {
        public const string StatisticsName = "Statistics";

        /// <summary>Label in the banner's animation at which the rest of the screen appears.</summary>
        public const string BannerShown = "Jiemian";

        /// <summary>Shows or hides everything except the banner and the background.</summary>
        public static void SetContentVisible(this Component screen, bool isVisible)
        {
            foreach (Node child in screen.Children)
            {
                bool isContent = child.Name is not ("Wings" or "Anywhere" or StatisticsName);
                if (isContent) child.Visible = isVisible;
            }
        }

        public static void ShowPlayer(this UI_SimpleHead head) =>
            head.Show(PlayerContext.UserBase.Avatar, PlayerContext.UserBase.AvatarFrame, PlayerContext.UserBase.Level);

        /// <summary>Opens the statistics of the fight on top of its result.</summary>
        public static void OpenStatistics(this Component screen)
        {
            var statistics = Fight.UI_Statistics.CreateInstance();
            statistics.Name = StatisticsName;
            screen.Add(statistics);
            statistics.Refresh();
        }

        /// <summary>Leaves the fight and closes its result screen.</summary>
        public static void LeaveFight(string screenName)
        {
            // Keep showing the result for a moment, while the next screen fades in. After a long fight, its pictures may have to be
            // drawn again.
            Motion.KeepSnapshot(UIManager.Instance.GetTaskBaseByName(screenName)!.mWindow!);
            FightUtil.FightContr.ExitFight(bStayFight: false);
            UIManager.Instance.CloseUI(screenName);
        }
    }
}

namespace Common
{
    public partial class UI_WinStar
    {
        private Effect? _landingEffect;

        protected override void OnBuilt() => m_WinStar.SetHook("landed", () => OnLanded(null));

        /// <summary>Plays the animation of a new star.</summary>
        /// <param name="onLanded">Called when the star reaches its place.</param>
        public void PlayLanding(Action onLanded)
        {
            m_WinStar.SetHook("landed", () => OnLanded(onLanded));
            m_WinStar.Play();
        }

        /// <summary>Shows a star that was earned earlier, without an animation.</summary>
        public void ShowWithoutAnimation() => m_WinStar.JumpTo(m_WinStar.TotalTime);

        /// <summary>Hides the star again.</summary>
        public void Reset()
        {
            m_WinStar.Stop(toEnd: false);
            m_WinStar.JumpTo(0);
            _landingEffect?.Dispose();
        }

        private void OnLanded(Action? onLanded)
        {
            _landingEffect = Effect.Show(this, "fx_star", Width / 2, Height / 2, 1.4f);
            onLanded?.Invoke();
        }
    }

    public partial class UI_RewardBoard
    {
        protected override void OnBuilt() => m_CloseGray.m_Text.Text = Texts.Claimed;
    }
}
