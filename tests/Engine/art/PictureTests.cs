/*
 * Checks the game's art in two ways. Some tests go through the art folder's drawings, aliases and
 * outfits and collect the names of broken entries, so that one failure lists them all. The others
 * draw single pictures into bitmaps through the Pixels helper and compare the pixels, which covers
 * name lookup, placeholders, colors, effects and drawing in sections. The last test checks the
 * life of a cached sprite instead of its look.
 */
using System.Xml.Linq;
using SkiaSharp;

namespace VelkGame.Tests;

public sealed class PictureTests
{
    [Fact]
    public void Art_files_contain_no_empty_drawings()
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
        // Looks up the target of each "use" element in the same file. The range [1..] removes the
        // leading # of a reference, so "#leaf" is searched as "leaf". Comparing LocalName ignores
        // the SVG namespace, which would otherwise be part of the element's name.
        IEnumerable<string> missing =
            from file in Directory.EnumerateFiles(ArtLibrary.Folder, "*.svg")
            let drawings = new SvgFile(File.ReadAllText(file))
            from use in XElement.Load(file).Descendants().Where(element => element.Name.LocalName == "use")
            let part = use.Attribute("href")!.Value[1..]
            where drawings.FindElement(part) == null
            select $"{Path.GetFileName(file)}: {part}";
        Assert.Empty(missing);
    }

    [Fact]
    public void Picture_aliases_refer_to_existing_art()
    {
        var missing = new List<string>();
        foreach ((string name, string target) in ArtNames.ReadLines(Path.Combine(ArtLibrary.Folder, "aliases.txt")))
        {
            // Only the first word names the picture or style. Words after it, such as colors or
            // quoted letters, aren't looked up here.
            string look = target.Split(' ')[0];
            bool hasLetters = target.Contains('"');
            // In an alias such as 'badge-green "C"', the first word has to be a box style or a color. Theme.Color fails if it's
            // neither.
            if (hasLetters && !Theme.HasStyle(look)) Theme.Color(look);
            else if (!Pictures.HasPicture(look)) missing.Add($"{name} = {target}");
        }
        Assert.Empty(missing);
    }

    [Fact]
    public void Outfits_only_use_parts_that_exist()
    {
        var missing = new List<string>();
        foreach ((string name, string words) in ArtNames.ReadLines(Path.Combine(ArtLibrary.Folder, "figures.txt")))
        {
            var outfit = new Outfit(words);
            string[] parts = [.. outfit.Back, .. outfit.Body, .. outfit.OffHand, .. outfit.Weapon, .. outfit.Head, outfit.Arm];
            // Gathers the parts that the outfit made from its words. Their drawings have the
            // prefix "part-", which the text file leaves out.
            IEnumerable<string> missingParts = parts.Where(part => !Pictures.HasPicture("part-" + part));

            // A word is known if the outfit used it as a part or color, or if it's one of these
            // three. What remains after Except is reported, so a misspelled word shows up instead
            // of being ignored.
            string[] knownWords = [.. parts, .. outfit.Colors.Split(' '), "slim", "strong", "stout"];
            IEnumerable<string> unknownWords = words.Split(' ', StringSplitOptions.RemoveEmptyEntries).Except(knownWords);
            missing.AddRange(missingParts.Concat(unknownWords).Select(word => $"{name}: {word}"));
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
    public void Drawing_is_found_by_an_alias_or_a_similar_name(string name, string drawing)
    {
        using SKBitmap actual = Pixels.Of(Pictures.Get(name), 64);
        using SKBitmap expected = Pixels.Of(Pictures.Get(drawing), 64);
        // Comparing pixels rather than objects lets the test pass however the name was resolved.
        // The cases cover numbered names, such as farmland-2 for farmland, and a name in capitals.
        Assert.True(Pixels.Same(expected, actual));
    }

    [Fact]
    public void Missing_pictures_have_different_placeholders()
    {
        using SKBitmap sword = Pixels.Of(Pictures.Get("OldSwordOfTheNorth"), 64);
        using SKBitmap other = Pixels.Of(Pictures.Get("SomethingElse"), 64);
        // Without this check, an empty first picture would also count as different from the second
        // one.
        Assert.False(Pixels.IsEmpty(sword));
        Assert.False(Pixels.Same(sword, other));
    }

    [Fact]
    public void Picture_without_a_name_is_empty()
    {
        using SKBitmap bitmap = Pixels.Of(Pictures.Get(null), 64);
        Assert.True(Pixels.IsEmpty(bitmap));
    }

    [Fact]
    public void Drawing_can_be_shown_in_a_different_color()
    {
        using SKBitmap red = Pixels.Of(Pictures.Get("orb", "red"), 80);
        using SKBitmap blue = Pixels.Of(Pictures.Get("orb", "blue"), 80);
        // Both pixels come from the same point, left of the center at half the height, so only the
        // requested color can make them differ.
        SKColor redPixel = red.GetPixel(26, 40);
        SKColor bluePixel = blue.GetPixel(26, 40);
        Assert.True(redPixel.Red > redPixel.Blue);
        Assert.True(bluePixel.Blue > bluePixel.Red);
    }

    [Fact]
    public void Grayed_picture_has_no_colors()
    {
        using SKBitmap bitmap = Pixels.Of(Pictures.Get("icon-flame"), 64, new PictureLook { Grayed = true });
        // In a gray pixel, red and blue are equal. A difference of up to 2 is allowed for
        // rounding.
        Assert.All(OpaquePixels(bitmap), pixel => Assert.InRange(pixel.Red - pixel.Blue, -2, 2));
    }

    [Fact]
    public void Picture_with_full_glow_is_white()
    {
        using SKBitmap bitmap = Pixels.Of(Pictures.Get("icon-flame"), 64, new PictureLook { Glow = 1 });
        // Full glow has to hide the flame's own colors, so red and blue are both close to the
        // maximum of 255.
        Assert.All(OpaquePixels(bitmap), pixel => Assert.True(pixel.Red > 250 && pixel.Blue > 250));
    }

    [Theory]
    [InlineData(1)]
    [InlineData(1.37f)]
    public void Sections_of_a_picture_fit_together_without_a_seam(float scale)
    {
        Picture picture = Pictures.Get("chest-gold");
        // With a width of 96, the seam is at 32 and is drawn at x = 36. At a scale of 1.37, that
        // becomes 49.32, which lies between two pixels, where a gap or a doubly blended line would
        // show.
        float seam = picture.Width / 3;
        using SKBitmap whole = Pixels.Draw(160, 160, canvas =>
        {
            canvas.Scale(scale);
            picture.Draw(canvas, new SKRect(4, 4, 100, 100));
        });
        using SKBitmap sections = Pixels.Draw(160, 160, canvas =>
        {
            canvas.Scale(scale);
            // Source and target rectangles have the same size, so the sections aren't stretched
            // and must match the whole picture pixel by pixel. Both use the same seam value, so
            // they share an edge exactly.
            picture.DrawPart(canvas, new SKRect(0, 0, seam, 96), new SKRect(4, 4, 4 + seam, 100), PictureLook.Plain);
            picture.DrawPart(canvas, new SKRect(seam, 0, 96, 96), new SKRect(4 + seam, 4, 100, 100), PictureLook.Plain);
        });
        Assert.True(Pixels.Same(whole, sections));
    }

    /// <summary>The middle of a bar is only two units wide, so rounding could leave a gap when it's stretched.</summary>
    [Fact]
    public void Stretched_bar_has_no_gaps()
    {
        Picture bar = Pictures.Get("bar-gold");
        // Leaves out 10 units at each end. The two units between them are stretched to 280.
        var middle = new SKRect(10, 0, bar.Width - 10, bar.Height);
        using SKBitmap bitmap = Pixels.Draw(300, 24, canvas =>
        {
            canvas.Scale(0.965f);
            Sprites.BeginFrame(canvas);
            bar.DrawPart(canvas, middle, new SKRect(10, 0, 290, bar.Height), PictureLook.Plain);
        });
        // At a scale of 0.965, the bar reaches from 9.65 to 279.85. The columns 10 to 278 are
        // therefore completely covered and must be opaque, while those at the ends may be partly
        // transparent.
        Assert.All(Enumerable.Range(10, 269), x => Assert.Equal(255, bitmap.GetPixel(x, 12).Alpha));
    }

    /// <summary>Another thread can still have a reference to a sprite after it has been dropped.</summary>
    [Fact]
    public void Dropping_a_sprite_frees_its_image()
    {
        // The cast is needed because the test works with the sprites of a DrawnPicture directly.
        var picture = (DrawnPicture)Pictures.Get("icon-coin");
        Sprite sprite = picture.GetSprite(SKMatrix.Identity, 1.37f)!;
        Assert.NotNull(sprite.Image);
        // The local variable still refers to the sprite after this call, so the test can see that
        // the image is released even though the sprite object lives on.
        picture.DropSprites();
        Assert.Null(sprite.Image);
    }

    /// <summary>
    /// Skips partly transparent pixels, such as smoothed edges, because rounding can shift their
    /// colors beyond the limits in the tests.
    /// </summary>
    private static IEnumerable<SKColor> OpaquePixels(SKBitmap bitmap) => bitmap.Pixels.Where(pixel => pixel.Alpha == 255);
}
