using System.Security.Cryptography;
using System.Text;

namespace VelkGame;

/// <summary>Hashes that are used as IDs, for example for this device. They aren't meant to be secure.</summary>
public static class HashUtil
{
    public enum HashType
    {
        MD5 = 0,
        SHA1 = 1,
    }

    /// <summary>
    /// Returns the MD5 hash of the text's ASCII characters in lowercase hexadecimal digits, regardless of the other parameters.
    /// </summary>
    public static string ComputeHash(string str, HashType type, Encoding encoding) =>
        BytesToHexString(MD5.HashData(Encoding.ASCII.GetBytes(str)));

    public static string ComputeHash(string str, HashType type) => ComputeHash(str, type, Encoding.ASCII);

    public static byte[] ComputeHash(byte[] data, HashType type) =>
        type == HashType.SHA1 ? SHA1.HashData(data) : MD5.HashData(data);

    public static string BytesToHexString(byte[] buf) => Convert.ToHexStringLower(buf);
}
