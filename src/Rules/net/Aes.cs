using System.Buffers.Binary;
using System.Security.Cryptography;
using System.Text;

namespace VelkGame;

/// <summary>Encrypts the messages between client and server. The encryption is weak, but both sides rely on it.</summary>
public static class Aes
{
    private const int BlockSize = 16;

    /// <summary>Encrypts or decrypts data. Decrypted data starts with its length, which isn't part of the result.</summary>
    /// <param name="scrData">The data. It's padded with zeros to encrypt it.</param>
    /// <param name="keyStr">The key. Only the first 16 characters are used, in ASCII.</param>
    /// <exception cref="InvalidDataException">The data isn't encrypted, or was encrypted with a different key.</exception>
    public static byte[] AESEncrypt(ReadOnlySpan<byte> scrData, string keyStr, string IVstr, bool enCrypt)
    {
        var key = new byte[BlockSize];
        Encoding.ASCII.GetBytes(keyStr).AsSpan(0, Math.Min(keyStr.Length, BlockSize)).CopyTo(key);
        var vector = new byte[BlockSize];
        Encoding.Unicode.GetBytes(IVstr).CopyTo(vector, 0);

        using var aes = System.Security.Cryptography.Aes.Create();
        aes.Key = key;
        return enCrypt ? Encrypt(aes, scrData, vector) : Decrypt(aes, scrData, vector);
    }

    private static byte[] Encrypt(SymmetricAlgorithm aes, ReadOnlySpan<byte> data, byte[] vector)
    {
        int blocks = (data.Length + BlockSize - 1) / BlockSize;
        var padded = new byte[blocks * BlockSize];
        data.CopyTo(padded);
        return aes.EncryptCbc(padded, vector, PaddingMode.None);
    }

    private static byte[] Decrypt(SymmetricAlgorithm aes, ReadOnlySpan<byte> data, byte[] vector)
    {
        if (data.Length % BlockSize != 0 || data.Length == 0)
            throw new InvalidDataException("incomplete block of encrypted data");

        byte[] plain = aes.DecryptCbc(data, vector, PaddingMode.None);
        int length = BinaryPrimitives.ReadInt32LittleEndian(plain);
        int maxLength = plain.Length - sizeof(int);
        if (length < 0 || length > maxLength) throw new InvalidDataException("invalid length of decrypted data");

        return plain.AsSpan(sizeof(int), length).ToArray();
    }
}
