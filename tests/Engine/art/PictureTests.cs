using System.Xml.Linq;
using SkiaSharp;

namespace VelkGame.Tests;

public sealed class PictureTests
{
    [Fact]
    public void Every_drawing_is_visible()
    {
        var empty = new List<string>();
        foreach (string name in Pictures.Names)
        {
            using SKBitmap bitmap = Pixels.Of(Pictures.Get(name, "red fair copper iron"), 48);
            if (Pixels.IsEmpty(bitmap)) empty.Add(name);
        }
        Assert.Empty(empty);
    }

    [Fact]
    public void Drawings_only_use_parts_that_exist()
    {
        IEnumerable<string> missing =
            from file in Directory.EnumerateFiles(ArtLibrary.Folder, "*.svg")
            let drawings = new SvgFile(File.ReadAllText(file))
            from use in XElement.Load(file).Descendants().Where(element => element.Name.LocalName == "use")
            let part = use.Attribute("href")!.Value[1..]
            where drawings.Find(part) == null
            select $"{Path.GetFileName(file)}: {part}";
        Assert.Empty(missing);
    }

    [Fact]
    public void Aliases_and_outfits_refer_to_existing_art()
    {
        var missing = new List<string>();
        foreach ((string name, string target) in ArtNames.ReadLines(Path.Combine(ArtLibrary.Folder, "aliases.txt")))
        {
            string look = target.Split(' ')[0];
            // Letters need a box or a paint. Unknown paints throw an exception.
            if (target.Contains('"') && !Theme.Has(look)) Theme.Color(look);
            else if (!Pictures.Has(look)) missing.Add($"{name} = {target}");
        }
        foreach ((string name, string words) in ArtNames.ReadLines(Path.Combine(ArtLibrary.Folder, "figures.txt")))
        {
            var outfit = new Outfit(words);
            string[] parts = [.. outfit.Back, .. outfit.Body, .. outfit.OffHand, .. outfit.Weapon, .. outfit.Head, outfit.Arm];
            string[] known = [.. parts, .. outfit.Tones.Split(' '), "slim", "strong", "stout"];
            missing.AddRange(
                words.Split(' ', StringSplitOptions.RemoveEmptyEntries).Except(known).Select(word => $"{name}: {word}"));
            missing.AddRange(parts.Where(part => !Pictures.Has("part-" + part)).Select(part => $"{name}: {part}"));
        }
        Assert.Empty(missing);
    }

    [Theory]
    [InlineData("castle-7", "castle-5")]
    [InlineData("castle-3", "castle-1")]
    [InlineData("farmland-2", "farmland")]
    [InlineData("Icon_000000005", "icon-food")]
    [InlineData("ICON-FOOD", "icon-food")]
    [InlineData("Lock_2", "icon-lock")]
    public void Name_finds_the_expected_drawing(string name, string drawing)
    {
        using SKBitmap found = Pixels.Of(Pictures.Get(name), 64), meant = Pixels.Of(Pictures.Get(drawing), 64);
        Assert.True(Pixels.Same(found, meant));
    }

    [Fact]
    public void Unknown_names_get_different_placeholders()
    {
        using SKBitmap sword = Pixels.Of(Pictures.Get("OldSwordOfTheNorth"), 64), other = Pixels.Of(Pictures.Get("SomethingElse"), 64);
        Assert.False(Pixels.IsEmpty(sword));
        Assert.False(Pixels.Same(sword, other));
        using SKBitmap none = Pixels.Of(Pictures.Get(null), 64);
        Assert.True(Pixels.IsEmpty(none));
    }

    [Fact]
    public void Pictures_can_change_their_colors()
    {
        using SKBitmap red = Pixels.Of(Pictures.Get("orb", "red"), 80), blue = Pixels.Of(Pictures.Get("orb", "blue"), 80);
        Assert.True(red.GetPixel(26, 40) is { } warm && warm.Red > warm.Blue);
        Assert.True(blue.GetPixel(26, 40) is { } cold && cold.Blue > cold.Red);

        using SKBitmap gray = Pixels.Of(Pictures.Get("icon-flame"), 64, new PictureLook { Grayed = true });
        Assert.All(gray.Pixels.Where(pixel => pixel.Alpha == 255), pixel => Assert.InRange(pixel.Red - pixel.Blue, -2, 2));
        using SKBitmap lit = Pixels.Of(Pictures.Get("icon-flame"), 64, new PictureLook { Glow = 1 });
        Assert.All(lit.Pixels.Where(pixel => pixel.Alpha == 255), pixel => Assert.True(pixel.Red > 250 && pixel.Blue > 250));
    }

    [Theory]
    [InlineData(1)]
    [InlineData(1.37f)]
    public void Sections_of_a_picture_fit_together_without_a_seam(float scale)
    {
        Picture picture = Pictures.Get("chest-gold");
        float middle = picture.Width / 3;
        using SKBitmap whole = Pixels.Draw(160, 160, canvas =>
        {
            canvas.Scale(scale);
            picture.Draw(canvas, new SKRect(4, 4, 100, 100));
        });
        using SKBitmap pieces = Pixels.Draw(160, 160, canvas =>
        {
            canvas.Scale(scale);
            picture.DrawPart(canvas, new SKRect(0, 0, middle, 96), new SKRect(4, 4, 4 + middle, 100), PictureLook.Plain);
            picture.DrawPart(canvas, new SKRect(middle, 0, 96, 96), new SKRect(4 + middle, 4, 100, 100), PictureLook.Plain);
        });
        Assert.True(Pixels.Same(whole, pieces));
    }

    /// <summary>The middle of a bar is only two units wide, so rounding could leave a gap when it's stretched.</summary>
    [Fact]
    public void Stretched_bar_has_no_gaps()
    {
        Picture bar = Pictures.Get("bar-gold");
        using SKBitmap drawn = Pixels.Draw(300, 24, canvas =>
        {
            canvas.Scale(0.965f);
            Sprites.BeginFrame(canvas);
            bar.DrawPart(
                canvas, new SKRect(10, 0, bar.Width - 10, bar.Height), new SKRect(10, 0, 290, bar.Height), PictureLook.Plain);
        });
        Assert.All(Enumerable.Range(10, 269), x => Assert.Equal(255, drawn.GetPixel(x, 12).Alpha));
    }

    [Fact]
    public void Cached_sprites_can_be_loaded_unless_they_are_damaged()
    {
        string folder = Directory.CreateTempSubdirectory("velkgame-").FullName;
        try
        {
            var picture = (DrawnPicture)Pictures.Get("icon-sword");
            var cache = new SpriteCache(folder);
            var drawn = new Sprite(.5f) { Area = new SKRectI(-1, -2, 3, 4) };
            byte[] pixels = [.. Enumerable.Range(0, 4 * 6 * 4).Select(i => (byte)i)];
            cache.Write(picture, drawn, pixels);

            var read = new Sprite(.5f);
            Assert.True(SpinWait.SpinUntil(() => cache.TryRead(picture, read), TimeSpan.FromSeconds(20)));
            Assert.Equal(drawn.Area, read.Area);
            using (SKPixmap kept = read.Image!.PeekPixels()) Assert.Equal(pixels, kept.GetPixelSpan().ToArray());
            Assert.False(cache.TryRead(picture, new Sprite(.75f)));

            string file = Directory.GetFiles(folder, "*", SearchOption.AllDirectories).Single();
            byte[] whole = File.ReadAllBytes(file);
            for (int i = 0; i < whole.Length; i++)
            {
                byte[] damaged = [.. whole];
                damaged[i] ^= 0x10;
                File.WriteAllBytes(file, damaged);
                // Some bits of the file have no effect.
                read = new Sprite(.5f);
                if (!cache.TryRead(picture, read)) continue;
                using SKPixmap kept = read.Image!.PeekPixels();
                Assert.True(pixels.AsSpan().SequenceEqual(kept.GetPixelSpan()), $"Byte {i} may be anything");
            }
            File.WriteAllBytes(file, whole[..20]);
            Assert.False(cache.TryRead(picture, new Sprite(.5f)));
        }
        finally
        {
            Directory.Delete(folder, recursive: true);
        }
    }

    /// <summary>Another thread can still have a reference to a sprite after it has been dropped.</summary>
    [Fact]
    public void Dropped_sprite_has_no_image()
    {
        var picture = (DrawnPicture)Pictures.Get("icon-coin");
        Sprite sprite = picture.GetSprite(SKMatrix.Identity, 1.37f)!;
        Assert.NotNull(sprite.Image);
        picture.DropSprites();
        Assert.Null(sprite.Image);
    }
}
