namespace VelkGame.Engine;

/// <summary>
/// A node of the tree that contains everything visible. It has a position in its parent, draws itself behind its children, and
/// handles touches.
/// </summary>
public partial class Node : IDisposable
{
    private static readonly List<Node> NoChildren = [];

    private List<Node> _children = NoChildren;
    private Scope? _scope;

    public string Name { get; set; } = "";
    public Node? Parent { get; private set; }
    public IReadOnlyList<Node> Children => _children;
    public int ChildCount => _children.Count;
    public bool Disposed { get; private set; }

    /// <summary>Custom data, such as the item that the node shows.</summary>
    public object? Data { get; set; }

    /// <summary>The displayed text: a text key, or text with markup. Nodes without text ignore it.</summary>
    public string Text
    {
        get => GetText();
        set => SetText(VelkGame.Engine.Text.Translate(value ?? ""), plain: false);
    }

    /// <summary>Text that a player has typed. It's neither translated nor parsed as markup.</summary>
    public string PlainText
    {
        set => SetText(value, plain: true);
    }

    /// <summary>Name or address of the displayed picture. Nodes without a picture ignore it.</summary>
    public virtual string Icon { get => ""; set { } }

    /// <summary>Owns everything that has to end when the node is disposed.</summary>
    public Scope Scope => _scope ??= new Scope();

    /// <summary>The root of the tree that contains this node, or null if there's none.</summary>
    public Root? Root
    {
        get
        {
            Node node = this;
            while (node.Parent != null) node = node.Parent;
            return node as Root;
        }
    }

    /// <summary>Nodes with a higher order are on top of others. With the same order, the last one added is on top.</summary>
    public int SortingOrder
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            Parent?.ApplySortingOrder(this);
        }
    }

    public Node Add(Node child) => AddAt(child, int.MaxValue);

    /// <summary>
    /// Inserts a child. If the index is too high, the child is added on top. If the child belongs to another node, it's removed
    /// from there.
    /// </summary>
    public Node AddAt(Node child, int index)
    {
        if (child.Parent == this)
        {
            SetIndex(child, index);
            return child;
        }
        if (IsInside(child)) throw new InvalidOperationException($"{child} can't be added below itself");

        child.Parent?.DetachChild(child);
        // Nodes without children share an empty list, which must not be changed.
        if (_children == NoChildren) _children = [];
        child.Parent = this;
        _children.Insert(ClampIndex(child, index), child);
        OnChildrenChanged();
        child.UpdateVisibleInTree();
        return child;
    }

    /// <summary>Removes a child without disposing it.</summary>
    public void Remove(Node child)
    {
        if (child.Parent == this) DetachChild(child);
    }

    public void RemoveFromParent() => Parent?.DetachChild(this);

    public void RemoveAll(bool dispose = false)
    {
        while (_children.Count > 0)
        {
            Node last = _children[^1];
            DetachChild(last);
            if (dispose) last.Dispose();
        }
    }

    public Node ChildAt(int index) => _children[index];

    public int IndexOf(Node child) => _children.IndexOf(child);

    public void SetIndex(Node child, int index)
    {
        int oldIndex = _children.IndexOf(child);
        if (oldIndex < 0) return;
        _children.RemoveAt(oldIndex);
        _children.Insert(ClampIndex(child, index), child);
        OnChildrenChanged();
    }

    public void BringToFront() => Parent?.SetIndex(this, int.MaxValue);

    /// <summary>Returns the first child with this name. The members of a group count as children of the group's parent.</summary>
    public Node? Child(string name) => Child(name.AsSpan());

    /// <summary>Returns the node at a path of child names, such as "panel/list/item", or null if there's none.</summary>
    public Node? Find(string path)
    {
        Node? node = this;
        foreach (Range part in path.AsSpan().Split('/'))
        {
            node = node.Child(path.AsSpan()[part]);
            if (node == null) return null;
        }
        return node;
    }

    /// <summary>Searches the nodes below this one by name, level by level, and returns the first match.</summary>
    /// <param name="onlyVisible">Whether to skip invisible nodes.</param>
    public Node? FindDeep(string name, bool onlyVisible = false)
    {
        var parents = new Queue<Node>();
        parents.Enqueue(this);
        while (parents.TryDequeue(out Node? parent))
        {
            foreach (Node child in parent._children)
            {
                if (onlyVisible && !child.VisibleInTree) continue;
                if (child.Name == name) return child;
                if (child._children.Count > 0) parents.Enqueue(child);
            }
        }
        return null;
    }

    /// <summary>Returns whether this node is below <paramref name="other"/> or the same node.</summary>
    public bool IsInside(Node other)
    {
        for (Node? node = this; node != null; node = node.Parent)
            if (node == other) return true;
        return false;
    }

    public void Dispose()
    {
        if (Disposed) return;
        Disposed = true;
        Parent?.DetachChild(this);
        _scope?.Dispose();
        OnDispose();
        while (_children.Count > 0) _children[^1].Dispose();
        GC.SuppressFinalize(this);
    }

    internal void SetTranslatedText(string text, bool plain) => SetText(text, plain);

    protected virtual string GetText() => "";

    protected virtual void SetText(string text, bool plain)
    {
    }

    /// <summary>Called once when the node is disposed, before its children are.</summary>
    protected virtual void OnDispose()
    {
    }

    protected virtual void OnChildrenChanged()
    {
        if (Flow != null) InvalidateSize();
    }

    public override string ToString() => $"{GetType().Name} \"{Name}\"";

    private Node? Child(ReadOnlySpan<char> name)
    {
        foreach (Node child in _children)
            if (name.SequenceEqual(child.Name)) return child;
        foreach (Node child in _children)
            if (child is Group && child.Child(name) is { } member) return member;
        return null;
    }

    private void DetachChild(Node child)
    {
        _children.Remove(child);
        child.Parent = null;
        OnChildrenChanged();
        child.UpdateVisibleInTree();
    }

    private void ApplySortingOrder(Node child)
    {
        _children.Remove(child);
        _children.Insert(ClampIndex(child, int.MaxValue), child);
        OnChildrenChanged();
    }

    /// <summary>Limits an index to the range where the child has the right sorting order.</summary>
    private int ClampIndex(Node child, int index)
    {
        int first = 0;
        while (first < _children.Count && _children[first].SortingOrder < child.SortingOrder) first++;
        int last = first;
        while (last < _children.Count && _children[last].SortingOrder == child.SortingOrder) last++;
        return Math.Clamp(index, first, last);
    }
}
