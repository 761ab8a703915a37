namespace VelkGame;

/// <summary>Collects received bytes until a frame is complete.</summary>
public sealed class ReceiveBuffer
{
    private const int InitialSize = 65536;

    private byte[] _bytes = new byte[InitialSize];
    private int _start, _end;

    /// <summary>Returns free memory for received bytes. Call <see cref="Advance"/> after filling it.</summary>
    public Memory<byte> GetMemory()
    {
        // Move the bytes that haven't been read yet to the start, to make room behind them.
        if (_start > 0)
        {
            _bytes.AsSpan(_start, _end - _start).CopyTo(_bytes);
            _end -= _start;
            _start = 0;
        }
        // Only enlarge the buffer as data arrives. The length that a frame specifies may be wrong, so it can't be used for this.
        if (_bytes.Length - _end < InitialSize / 2) Array.Resize(ref _bytes, _bytes.Length * 2);
        return _bytes.AsMemory(_end);
    }

    /// <summary>Tells the buffer how many bytes were received.</summary>
    public void Advance(int count) => _end += count;

    /// <summary>
    /// Removes the next complete frame from the buffer. The frame is valid until <see cref="GetMemory"/> is called.
    /// </summary>
    public bool TryReadFrame(out Frame frame)
    {
        if (!Frame.TryRead(_bytes.AsSpan(_start.._end), out frame, out int length)) return false;
        _start += length;
        return true;
    }
}
