namespace VelkGame.Engine;

/// <summary>
/// Listeners in the order in which they were added. They can be added and removed while the list is being enumerated. Removed
/// listeners are skipped.
/// </summary>
/// <param name="callsAdded">Whether an enumeration includes listeners that are added while it's running.</param>
public sealed class ListenerList<T>(bool callsAdded = false) where T : Delegate
{
    private readonly List<T?> _items = [];
    private int _enumerations;
    private bool _hasGaps;

    public int Count { get; private set; }

    private bool CallsAdded => callsAdded;

    public void Add(T listener)
    {
        _items.Add(listener);
        Count++;
    }

    public bool Contains(T listener) => _items.Contains(listener);

    /// <summary>Removes a listener. If it was added several times, only the last entry is removed.</summary>
    public bool Remove(T listener)
    {
        int index = _items.LastIndexOf(listener);
        if (index < 0) return false;
        Count--;
        // During an enumeration, the other listeners have to keep their indexes.
        if (_enumerations == 0) _items.RemoveAt(index);
        else LeaveGap(index);
        return true;
    }

    public void Clear()
    {
        Count = 0;
        if (_enumerations == 0)
        {
            _items.Clear();
            return;
        }
        // An enumeration is still running, so only replace the listeners with null. They're removed at its end.
        for (int i = 0; i < _items.Count; i++) LeaveGap(i);
    }

    private void LeaveGap(int index)
    {
        _items[index] = null;
        _hasGaps = true;
    }

    public Enumerator GetEnumerator() => new(this);

    public struct Enumerator : IDisposable
    {
        private readonly ListenerList<T> _list;
        private readonly int _count;
        private int _index;

        internal Enumerator(ListenerList<T> list)
        {
            _list = list;
            _count = list._items.Count;
            list._enumerations++;
            _index = -1;
        }

        public readonly T Current => _list._items[_index]!;

        public bool MoveNext()
        {
            int end = _list.CallsAdded ? _list._items.Count : _count;
            for (_index++; _index < end; _index++)
                if (_list._items[_index] != null) return true;
            return false;
        }

        public readonly void Dispose()
        {
            _list._enumerations--;
            if (_list._enumerations > 0 || !_list._hasGaps) return;

            _list._items.RemoveAll(item => item == null);
            _list._hasGaps = false;
        }
    }
}
