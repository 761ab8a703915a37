using System.Security.Cryptography;
using System.Text;

namespace VelkGame;

/// <summary>Digests that name things, such as this device. They protect nothing.</summary>
public static class HashUtil
{
    public enum HashType
    {
        MD5 = 0,
        SHA1 = 1,
    }

    /// <summary>
    /// The name that a text gives: the MD5 digest of its ASCII bytes in lower-case hexadecimal digits, whatever is asked for.
    /// </summary>
    public static string ComputeHash(string str, HashType type, Encoding encoding) =>
        BytesToHexString(MD5.HashData(Encoding.ASCII.GetBytes(str)));

    public static string ComputeHash(string str, HashType type) => ComputeHash(str, type, Encoding.ASCII);

    public static byte[] ComputeHash(byte[] data, HashType type) =>
        type == HashType.SHA1 ? SHA1.HashData(data) : MD5.HashData(data);

    public static string BytesToHexString(byte[] buf) => Convert.ToHexStringLower(buf);
}
