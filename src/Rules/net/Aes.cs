using System.Buffers.Binary;
using System.Security.Cryptography;
using System.Text;

namespace VelkGame;

/// <summary>Encrypts the messages between client and server. This isn't strong, but both sides have to use it.</summary>
public static class Aes
{
    private const int BlockSize = 16;

    /// <summary>
    /// Encrypts data, or decrypts it and returns as many bytes as the number at its start says. Throws an <see
    /// cref="InvalidDataException"/> if that isn't possible.
    /// </summary>
    /// <param name="scrData">The data. It's padded with zeros to encrypt it.</param>
    /// <param name="keyStr">The key. Only the first 16 characters are used, in ASCII.</param>
    public static byte[] AESEncrypt(ReadOnlySpan<byte> scrData, string keyStr, string IVstr, bool enCrypt)
    {
        var key = new byte[BlockSize];
        Encoding.ASCII.GetBytes(keyStr).AsSpan(0, Math.Min(keyStr.Length, BlockSize)).CopyTo(key);
        var vector = new byte[BlockSize];
        Encoding.Unicode.GetBytes(IVstr).CopyTo(vector, 0);
        using var aes = System.Security.Cryptography.Aes.Create();
        aes.Key = key;

        if (enCrypt)
        {
            var padded = new byte[(scrData.Length + BlockSize - 1) / BlockSize * BlockSize];
            scrData.CopyTo(padded);
            return aes.EncryptCbc(padded, vector, PaddingMode.None);
        }
        if (scrData.Length % BlockSize != 0 || scrData.Length == 0)
            throw new InvalidDataException("not a whole number of cipher blocks");
        byte[] plain = aes.DecryptCbc(scrData, vector, PaddingMode.None);
        int length = BinaryPrimitives.ReadInt32LittleEndian(plain);
        if (length < 0 || length > plain.Length - 4) throw new InvalidDataException("deciphered to nonsense");
        return plain[4..(4 + length)];
    }
}
