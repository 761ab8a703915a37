using System.Buffers.Binary;
using System.Security.Cryptography;
using System.Text;

namespace VelkGame;

/// <summary>The cipher of the bodies that travel between game and server. Weak, but it is what both sides speak.</summary>
public static class Aes
{
    private const int Block = 16;

    /// <summary>
    /// Enciphers whole data, filled up with zeros to a full block; or deciphers it and gives the bytes whose count stands in
    /// front. The key is the first 16 ASCII characters of <paramref name="keyStr"/>. Throws an
    /// <see cref="InvalidDataException"/> for data that can't have been enciphered so.
    /// </summary>
    public static byte[] AESEncrypt(ReadOnlySpan<byte> scrData, string keyStr, string IVstr, bool enCrypt)
    {
        var key = new byte[Block];
        Encoding.ASCII.GetBytes(keyStr).AsSpan(0, Math.Min(keyStr.Length, Block)).CopyTo(key);
        var vector = new byte[Block];
        Encoding.Unicode.GetBytes(IVstr).CopyTo(vector, 0);
        using var aes = System.Security.Cryptography.Aes.Create();
        aes.Key = key;

        if (enCrypt)
        {
            var padded = new byte[(scrData.Length + Block - 1) / Block * Block];
            scrData.CopyTo(padded);
            return aes.EncryptCbc(padded, vector, PaddingMode.None);
        }
        if (scrData.Length % Block != 0 || scrData.Length == 0)
            throw new InvalidDataException("not a whole number of cipher blocks");
        byte[] plain = aes.DecryptCbc(scrData, vector, PaddingMode.None);
        int length = BinaryPrimitives.ReadInt32LittleEndian(plain);
        if (length < 0 || length > plain.Length - 4) throw new InvalidDataException("deciphered to nonsense");
        return plain[4..(4 + length)];
    }
}
