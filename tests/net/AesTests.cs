/*
 * Round-trips data through Aes.AESEncrypt, which both encrypts and decrypts depending on enCrypt,
 * and checks key truncation, a known block and the rejection of bad input.
 */
namespace VelkGame.Tests;

public class AesTests
{
    [Theory]
    [InlineData("7061737365642074657374", "0123456789abcdefXYZ", "0123456789abcdef")]
    [InlineData("", "short", "short\0\0\0\0\0\0\0\0\0\0\0")]
    public void Only_the_first_16_characters_of_an_encryption_key_are_used(string hex, string key, string sameKey)
    {
        byte[] data = Convert.FromHexString(hex);
        // The plaintext starts with its length in four bytes, lowest first, and decrypting strips
        // them again. 11 bytes of data become 15, which are padded to one block of 16.
        byte[] dataWithLength = [(byte)data.Length, 0, 0, 0, .. data];
        byte[] encrypted = Aes.AESEncrypt(dataWithLength, key, IVstr: "", enCrypt: true);
        Assert.Equal(16, encrypted.Length);
        Assert.Equal(data, Aes.AESEncrypt(encrypted, sameKey, IVstr: "", enCrypt: false));
    }

    [Fact]
    public void Encrypted_block_matches_a_published_example()
    {
        byte[] encrypted = Aes.AESEncrypt(new byte[16], keyStr: "", IVstr: "", enCrypt: true);
        Assert.Equal("66e94bd4ef8a2c3b884cfa59ca342b2e", Convert.ToHexStringLower(encrypted));
    }

    /// <summary>
    /// A length of 32 is a whole number of blocks, so that case can't be rejected by its size.
    /// </summary>
    [Theory]
    [InlineData(0)]
    [InlineData(15)]
    [InlineData(32)]
    public void Decrypting_invalid_data_fails(int length) =>
        Assert.Throws<InvalidDataException>(() => Aes.AESEncrypt(new byte[length], "key", IVstr: "", enCrypt: false));
}
