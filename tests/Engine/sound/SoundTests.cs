/*
 * Tests volume, overlap, fading and looping of sounds without audio hardware. A fake device is
 * handed to a headless app and records every playback that the sound player starts, in order. The
 * tests play sounds, advance the app's time with Step, and then read the recorded volumes and
 * playing states by index. The looping test is the exception: it reads samples from a real sound
 * file and doesn't use the device.
 */
namespace VelkGame.Tests;

[Collection("Game")]
public sealed class SoundTests : IDisposable
{
    /// <summary>
    /// A playback doesn't end by itself here. It counts as playing until it is disposed, so a false
    /// value shows that the sound player stopped it.
    /// </summary>
    private sealed class Playback(string key) : IPlayback
    {
        public string Key => key;
        public bool Playing { get; private set; } = true;
        public float Volume { get; set; }
        public void Dispose() => Playing = false;
    }

    private sealed class Device : ISoundDevice
    {
        /// <summary>
        /// Stopped playbacks stay in the list, so an index keeps referring to the same sound for
        /// the whole test.
        /// </summary>
        public readonly List<Playback> Started = [];

        public IPlayback Play(string key, string? file, float volume, float pitch, bool loops)
        {
            Started.Add(new Playback(key) { Volume = volume });
            return Started[^1];
        }

        public void PrepareSound(string key, string? file)
        {
        }

        public void Update()
        {
        }

        public void Dispose()
        {
        }
    }

    private readonly Device _device = new();
    private readonly HeadlessApp _app;

    /// <summary>
    /// The field initializer has already created the device at this point, so the app and the tests
    /// share the same instance.
    /// </summary>
    public SoundTests() => _app = new HeadlessApp(sound: _device);

    public void Dispose() => _app.Dispose();

    private SoundPlayer Sound => _app.App.Sound;
    private float Volume(int index) => _device.Started[index].Volume;

    [Fact]
    public void Short_sounds_can_overlap_but_a_channel_plays_one_sound_at_a_time()
    {
        Sound.Play("ui_ok");
        Sound.Play("ui_ok");
        SoundChannel voice = Sound.AddChannel();
        voice.Play("vo_1");
        voice.Play("vo_2");
        // The third entry is vo_1, which the channel stopped to play vo_2. The two overlapping
        // short sounds are both still playing.
        Assert.Equal([true, true, false, true], _device.Started.Select(playback => playback.Playing));
        Assert.Equal("vo_2", voice.Playing);
    }

    [Fact]
    public void Sound_is_quieter_if_the_same_one_has_just_started()
    {
        Sound.Play("sk_rune_hit");
        Sound.Play("sk_rune_hit");
        Sound.Play("sk_leaf_hit");
        // After 0.1 seconds the first two hits no longer count as recent, so the fourth sound is
        // back at full volume.
        _app.Step(0.1);
        Sound.Play("sk_rune_hit");

        float firstVolume = Volume(0), simultaneousVolume = Volume(1), otherVolume = Volume(2), laterVolume = Volume(3);
        Assert.Equal(firstVolume / 4, simultaneousVolume, 4);
        Assert.True(otherVolume > simultaneousVolume);
        Assert.Equal(firstVolume, laterVolume);
    }

    [Fact]
    public void Short_sounds_use_the_effect_volume()
    {
        // Effects must ignore the music volume, so the first sound is expected to be audible
        // despite this zero.
        Sound.MusicVolume = 0;
        Sound.Play("ui_ok");
        // Without this pause the second sound would also be made quieter for repeating the first,
        // and the ratio wouldn't be exactly one half.
        _app.Step(0.1);
        Sound.EffectVolume = 0.5f;
        Sound.Play("ui_ok");
        Assert.True(Volume(0) > 0);
        Assert.Equal(Volume(0) / 2, Volume(1));
    }

    [Fact]
    public void Short_sounds_can_be_muted()
    {
        Sound.Muted = true;
        Sound.Play("ui_ok");
        Assert.Equal(0, Volume(0));
    }

    [Fact]
    public void Button_plays_its_sound_when_clicked()
    {
        _app.App.Root.Add(new Button { Width = 100, Height = 100, Sound = "ui_ok" });
        _app.Click(50, 50);
        Assert.Equal("ui_ok", Assert.Single(_device.Started).Key);
    }

    [Fact]
    public void New_music_fades_in_while_the_old_music_fades_out()
    {
        SoundChannel music = AddMusic();
        music.Play("mu-map");
        float fullVolume = Volume(0);
        // The key is the same as that of the current music, but this still starts a second
        // playback, so index 0 fades out while index 1 fades in.
        music.Play("mu-map", fade: 1);
        _app.Step(0.5);
        Assert.Equal(fullVolume / 2, Volume(0), 4);
        Assert.Equal(fullVolume / 2, Volume(1), 4);

        // A total of 1.1 seconds has passed, which is beyond the fade of 1 second, so the old
        // playback must have been disposed.
        _app.Step(0.6);
        Assert.Equal([false, true], _device.Started.Select(playback => playback.Playing));
        Assert.Equal("mu-map", music.Playing);
    }

    [Fact]
    public void Music_fades_in()
    {
        AddMusic().Play("mu-ui_castle", fade: 1);
        Assert.Equal(0, Volume(0));
        _app.Step(0.5);
        float halfVolume = Volume(0);
        Assert.True(halfVolume > 0);
        _app.Step(0.5);
        Assert.Equal(halfVolume * 2, Volume(0), 4);
    }

    [Fact]
    public void Music_stops_after_fading_out()
    {
        SoundChannel music = AddMusic();
        music.Play("mu-ui_castle");
        music.Stop(fade: 1);
        _app.Step(0.9);
        Assert.True(_device.Started[0].Playing);
        _app.Step(0.2);
        Assert.False(_device.Started[0].Playing);
    }

    [Fact]
    public void Volume_changes_affect_music_that_is_playing()
    {
        AddMusic().Play("mu-ui_castle");
        float fullVolume = Volume(0);
        // Turning the effects off shows that music depends on the music volume alone.
        Sound.EffectVolume = 0;
        Sound.MusicVolume = 0.5f;
        _app.Step();
        Assert.Equal(fullVolume / 2, Volume(0), 4);

        Sound.Muted = true;
        _app.Step();
        Assert.Equal(0, Volume(0));
    }

    [Fact]
    public async Task Music_repeats_when_it_ends()
    {
        string file = Path.Combine(AppContext.BaseDirectory, "content/sound/effects/ui_ok.ogg");
        int fileLength = SoundClip.Read(file).Samples.Length;
        using var loop = new SoundLoop(file);
        // Two and a half times the file's length forces the loop to start over twice within a
        // single read.
        var samples = new float[fileLength * 5 / 2];
        // The time limit makes the test fail instead of hanging if Read blocks at the end of the
        // file.
        int count = await Task.Run(() => loop.Read(samples)).WaitAsync(TimeSpan.FromSeconds(10));
        Assert.Equal(samples.Length, count);

        // The array starts out as zeros, so any other value in this part must have been written
        // during the third pass.
        float[] thirdLoop = samples[(fileLength * 2)..];
        Assert.Contains(thirdLoop, sample => sample != 0);
    }

    [Fact]
    public void Music_can_start_again_while_it_fades_out()
    {
        SoundChannel music = AddMusic();
        music.Play("mu-battle");
        music.Stop(fade: 1);
        // The fade-out that is still running belongs to playback 0. When it finishes, it must not
        // stop or silence playback 1, which started in the meantime.
        music.Play("mu-battle", fade: 1);
        _app.Step(2);
        Assert.True(_device.Started[1].Playing);
        Assert.True(Volume(1) > 0);
    }

    private SoundChannel AddMusic() => Sound.AddChannel(music: true, loops: true);
}
