using System.Diagnostics;
using SkiaSharp;

namespace VelkGame.Tests;

/// <summary>Runs the "look" command as a separate program, like developers do.</summary>
[Trait("Category", "Slow")]
public sealed class LookTests : IDisposable
{
    private readonly string _folder = Directory.CreateTempSubdirectory("velkgame-").FullName;

    public void Dispose() => Directory.Delete(_folder, recursive: true);

    [Fact]
    public void Look_command_draws_several_screens_after_taps()
    {
        string bag = Path.Combine(_folder, "bag.png"), equipment = Path.Combine(_folder, "equipment.png");
        string hero = Path.Combine(_folder, "hero.png");
        Assert.Equal(0, Look(
            "BackPackUI", "--out", bag, "--tap", "Btn_Equip", "--out", equipment,
            "HeroInfoUITask", "--param", "HasHero=hero:2001", "--out", hero, "--player", "late", "--size", "375x667"));
        byte[][] pictures = [.. new[] { bag, equipment, hero }.Select(Pixels)];
        Assert.All(pictures, picture => Assert.Equal(375 * 667 * 4, picture.Length));
        Assert.Equal(pictures.Length, pictures.Select(Convert.ToHexString).Distinct().Count());
        Assert.Equal(1, Look("NoSuchScreen", "--out", bag));
        Assert.Equal(1, Look("BackPackUI", "--tap", "NoSuchPart"));
    }

    [Fact]
    public void Tour_draws_all_pages_of_a_screen_in_each_language()
    {
        Assert.Equal(0, Look("PlayerSettingUI", "--all", _folder, "--player", "new", "--size", "375x667"));
        string[] english = [.. Directory.GetFiles(Path.Combine(_folder, "new-en-US")).Order()];
        string[] german = [.. Directory.GetFiles(Path.Combine(_folder, "new-de-DE")).Order()];
        Assert.True(english.Length > 1);
        Assert.Equal(english.Select(Path.GetFileName), german.Select(Path.GetFileName));
        string[] pictures = [.. english.Concat(german).Select(file => Convert.ToHexString(Pixels(file)))];
        Assert.Equal(pictures.Length, pictures.Distinct().Count());
    }

    private static int Look(params string[] arguments)
    {
        string program = Path.Combine(AppContext.BaseDirectory, "VelkGame.dll");
        using Process look = Process.Start(new ProcessStartInfo("dotnet", [program, "look", .. arguments]))!;
        look.WaitForExit();
        return look.ExitCode;
    }

    private static byte[] Pixels(string file)
    {
        using SKBitmap picture = SKBitmap.Decode(file);
        return picture.Bytes;
    }
}
