/*
 * Starts the built game with the "look" command in a separate process and judges it by its exit
 * code and the pictures it saves. RunLookCommand waits for the process to end, so the files are
 * complete when a test reads them. ReadPixels decodes them, and AssertAllDifferent uses the pixels
 * to prove that each step or page really changed the picture. Pictures go to a temporary folder
 * that Dispose deletes after each test case.
 */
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
    public void Look_command_opens_several_screens_and_taps_buttons()
    {
        string bag = Path.Combine(_folder, "bag.png");
        string equipment = Path.Combine(_folder, "equipment.png");
        string hero = Path.Combine(_folder, "hero.png");
        // The order of the arguments matters: the bag is saved once before the tap and once after
        // it, and then a second screen is opened. The size at the end applies to all three
        // pictures.
        int exitCode = RunLookCommand(
            "BackPackUI", "--out", bag, "--tap", "Btn_Equip", "--out", equipment,
            "HeroInfoUITask", "--param", "HasHero=hero:2001", "--out", hero,
            "--player", "late", "--size", "375x667");
        Assert.Equal(0, exitCode);

        string[] files = [bag, equipment, hero];
        // Decoded pixels take four bytes each, so a picture has 375 * 667 * 4 = 1,000,500 bytes.
        Assert.All(files, file => Assert.Equal(375 * 667 * 4, ReadPixels(file).Length));
        // If the tap did nothing, the first two pictures would be the same and this would fail.
        AssertAllDifferent(files);
    }

    [Theory]
    [InlineData("NoSuchScreen", "--wait", "0")]
    [InlineData("BackPackUI", "--tap", "NoSuchPart")]
    public void Look_command_fails_if_a_screen_or_button_does_not_exist(params string[] arguments)
    {
        Assert.Equal(1, RunLookCommand(arguments));
    }

    [Fact]
    public void Look_command_draws_all_pages_of_a_screen_in_each_language()
    {
        Assert.Equal(0, RunLookCommand("PlayerSettingUI", "--all", _folder, "--player", "new", "--size", "375x667"));

        string[] english = [.. Directory.GetFiles(Path.Combine(_folder, "new-en-US")).Order()];
        string[] german = [.. Directory.GetFiles(Path.Combine(_folder, "new-de-DE")).Order()];
        Assert.True(english.Length > 1);
        // Both lists are sorted, so this compares them name by name: each language must have the
        // same pages.
        Assert.Equal(english.Select(Path.GetFileName), german.Select(Path.GetFileName));
        // Comparing both languages together also catches a page that looks the same in German as
        // in English.
        AssertAllDifferent([.. english, .. german]);
    }

    private static int RunLookCommand(params string[] arguments)
    {
        string program = Path.Combine(AppContext.BaseDirectory, "VelkGame.dll");
        using Process look = Process.Start(new ProcessStartInfo("dotnet", [program, "look", .. arguments]))!;
        look.WaitForExit();
        return look.ExitCode;
    }

    private static void AssertAllDifferent(string[] files)
    {
        // Distinct would compare byte arrays by reference and find them all different, so the
        // pixels are turned into text, which is compared by content.
        IEnumerable<string> pictures = files.Select(file => Convert.ToHexString(ReadPixels(file)));
        Assert.Equal(files.Length, pictures.Distinct().Count());
    }

    private static byte[] ReadPixels(string file)
    {
        using SKBitmap picture = SKBitmap.Decode(file);
        return picture.Bytes;
    }
}
