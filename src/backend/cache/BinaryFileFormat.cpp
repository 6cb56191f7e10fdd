/*
 * Turns a tree of typed nodes into a block of bytes and back. The writer adds nodes below the
 * current one, Begin and End moving that position down and up, and saves depth first from the
 * root: type, id, content, then the number of children and the children themselves. The root also
 * carries the largest number of children in the tree, which the reader uses as a limit. WriteNode
 * and ReadNode have to agree on the order and width of every field, and the id type must be the
 * same on both sides.
 */
#include "backend/cache/BinaryFileFormat.h"

#include <algorithm>

#include <fmt/format.h>

#include "engine/data/Json.h"

namespace {

// The first byte of a block. The reader refuses any other number, so a change of the layout needs
// a new one.
constexpr uint8_t TreeVersion = 1;
// The root has depth 0. The limit keeps a damaged block from driving the recursion in ReadNode
// ever deeper.
constexpr int DeepestNode = 64;

// The node types of the values, in the order of their variant.
template <class DataType>
constexpr DataType ValueTypes[] = {
    DataType::Null,      DataType::Bool,       DataType::Byte,       DataType::Int16,
    DataType::Int32,     DataType::Int64,      DataType::String,     DataType::ArrayBool,
    DataType::ArrayByte, DataType::ArrayInt16, DataType::ArrayInt32, DataType::ArrayInt64,
};
// An empty value for a node of this type; none for nodes without.
template <class Value, class DataType, size_t Index = 0>
Value MakeValue(DataType type) {
    // Walks the table by index until the type matches and builds that alternative: Int16 stands at
    // index 3, which gives an int16_t of 0. Past the last index the value is the empty monostate.
    if constexpr (Index == std::variant_size_v<Value>)
        return {};
    else if (ValueTypes<DataType>[Index] == type)
        return Value(std::in_place_index<Index>);
    else
        return MakeValue<Value, DataType, Index + 1>(type);
}

template <class DataType>
bool HasChildren(DataType type) {
    return type == DataType::SystemList || type == DataType::List || type == DataType::DictionaryByte ||
           type == DataType::DictionaryByteKey;
}
template <class DataType>
bool HasId(DataType type) {
    // The root, Null and the pairs of a dictionary have no id; a pair is known by its key, which
    // is its content.
    return type == DataType::List || type == DataType::DictionaryByte ||
           (type != DataType::Null && std::ranges::count(ValueTypes<DataType>, type));
}

// Writes contents and also ids, the overload following the type. An id of 16 bits thus takes the
// space of an Int16 in the file.
struct ContentWriter {
    EncryptedStreamWriter& Out;
    void operator()(std::monostate) {}
    void operator()(bool value) { Out.WriteBool(value); }
    void operator()(uint8_t value) { Out.WriteByte(value); }
    void operator()(int16_t value) { Out.WriteInt16(value); }
    void operator()(int32_t value) { Out.WriteInt32(value); }
    void operator()(int64_t value) { Out.WriteInt64(value); }
    void operator()(const std::string& value) { Out.WriteString(value); }
    template <class T>
    void operator()(const std::vector<T>& values) {
        // The length goes first, as the reader has no other way to know where the array ends.
        Out.WriteInt32(int32_t(values.size()));
        for (T value : values) (*this)(value);
    }
};

struct ContentReader {
    EncryptedStreamReader& In;
    bool operator()(std::monostate&) { return true; }
    bool operator()(bool& value) { return In.ReadBool(value); }
    bool operator()(uint8_t& value) { return In.ReadByte(value); }
    bool operator()(int16_t& value) { return In.ReadInt16(value); }
    bool operator()(int32_t& value) { return In.ReadInt32(value); }
    bool operator()(int64_t& value) { return In.ReadInt64(value); }
    bool operator()(std::string& value) { return In.ReadString(value); }
    template <class T>
    bool operator()(std::vector<T>& values) {
        int32_t count;
        // Taking at least one byte for each element, a count above the bytes left cannot be true.
        // It is refused before anything is read or stored.
        if (!In.ReadInt32(count) || count < 0 || size_t(count) > In.BytesLeft()) return false;
        for (; count > 0; --count) {
            // Read into a local first, because the elements of a std::vector<bool> cannot be bound
            // to a bool&.
            T value;
            if (!(*this)(value)) return false;
            values.push_back(value);
        }
        return true;
    }
};

// The largest number of children at this node or anywhere below: 7 for a root with 3 children of
// which one has 7.
template <class Node>
size_t MostChildren(const Node& node) {
    size_t most = node.Childs.size();
    for (const auto& child : node.Childs) most = std::max(most, MostChildren(*child));
    return most;
}

template <class Node>
void WriteNode(EncryptedStreamWriter& out, const Node& node) {
    out.WriteByte(uint8_t(node.Type));
    if (HasId(node.Type)) ContentWriter{out}(node.ID);
    std::visit(ContentWriter{out}, node.Content);
    // Only the root has no parent. Its limit stands before its own number of children, since that
    // is checked against it too.
    if (!node.Parent) out.WriteInt32(int32_t(MostChildren(node)));
    if (!HasChildren(node.Type)) return;
    out.WriteInt32(int32_t(node.Childs.size()));
    for (const auto& child : node.Childs) WriteNode(out, *child);
}

}  // namespace

// ---- both ----

template <class IDType>
void BinaryFileFormat<IDType>::Clear() {
    // The old nodes are freed with their root, so pointers from InfosAt are invalid after this.
    _dataNode = std::make_unique<DataNode>();
    _currentNode = _dataNode.get();
}

template <class IDType>
bool BinaryFileFormat<IDType>::Leave(DataType type) {
    // An End that does not fit the current node, or comes at the root, leaves the position where
    // it is.
    if (_currentNode->Type != type || !_currentNode->Parent) return false;
    _currentNode = _currentNode->Parent;
    return true;
}

// ---- writing ----

template <class IDType>
void BinaryFileFormatWriter<IDType>::AddValue(IDType id, Value value) {
    // Read before the value is moved away.
    DataType type = ValueTypes<DataType>[value.index()];
    Add(type, id, std::move(value));
}

template <class IDType>
bool BinaryFileFormatWriter<IDType>::Add(DataType type, IDType id, Value value) {
    bool isPair = type == DataType::DictionaryByteKey,
         isInDictionary = this->_currentNode->Type == DataType::DictionaryByte;
    // Pairs may stand only directly in a dictionary, and a dictionary takes nothing but pairs.
    // Either mismatch is refused.
    if (isPair != isInDictionary) return false;
    auto node = std::make_unique<typename Base::DataNode>();
    node->Parent = this->_currentNode;
    node->Type = type;
    node->ID = id;
    node->Content = std::move(value);
    // Nodes are held by pointer, so their addresses, which Parent and _currentNode rely on, stay
    // the same when the list grows.
    this->_currentNode->Childs.push_back(std::move(node));
    return true;
}

template <class IDType>
void BinaryFileFormatWriter<IDType>::Begin(DataType type, IDType id) {
    if (Add(type, id)) this->_currentNode = this->_currentNode->Childs.back().get();
}

template <class IDType>
void BinaryFileFormatWriter<IDType>::BeginDictionaryKeyValuePair(uint8_t key) {
    // A key that is already there begins no second pair, and the position stays at the dictionary.
    for (const auto& pair : this->_currentNode->Childs)
        if (pair->Type == DataType::DictionaryByteKey && pair->Content == Value(key)) return;
    // The id of 0 is a filler that is never written; the key is kept as the content.
    if (Add(DataType::DictionaryByteKey, 0, key)) this->_currentNode = this->_currentNode->Childs.back().get();
}

template <class IDType>
void BinaryFileFormatWriter<IDType>::WriteFloatString(IDType id, float value) {
    // Stored as text with significant digits, not as bits: a third becomes 0.3333333.
    // ReadFloatString turns it back by way of a double.
    Write(id, fmt::format("{:.7g}", value));
}
template <class IDType>
void BinaryFileFormatWriter<IDType>::WriteDoubleString(IDType id, double value) {
    Write(id, fmt::format("{:.15g}", value));
}

template <class IDType>
std::string BinaryFileFormatWriter<IDType>::SaveToByteArray() const {
    EncryptedStreamWriter out;
    out.WriteByte(TreeVersion);
    // Starts at the root wherever the position is, so lists still open are saved as well.
    WriteNode(out, *this->_dataNode);
    return out.SaveToByteArray();
}

// ---- reading ----

template <class IDType>
bool BinaryFileFormatReader<IDType>::Read(std::string block) {
    this->Clear();
    // Until the root has given its limit no node may have children.
    _maxListSize = 0;
    EncryptedStreamReader in(std::move(block));
    uint8_t version;
    return in.ReadByte(version) && version == TreeVersion && ReadNode(in, *this->_dataNode, 0);
}

template <class IDType>
bool BinaryFileFormatReader<IDType>::ReadNode(EncryptedStreamReader& in, DataNode& node, int depth) {
    uint8_t type;
    if (depth > DeepestNode || !in.ReadByte(type)) return false;
    node.Type = DataType(type);
    // The empty value picks the overload that reads the content, so it has to be made before the
    // visit. A pair gets a Byte, for its key.
    node.Content = MakeValue<Value>(node.Type == DataType::DictionaryByteKey ? DataType::Byte : node.Type);
    if (HasId(node.Type) && !ContentReader{in}(node.ID)) return false;
    if (!std::visit(ContentReader{in}, node.Content)) return false;
    // Has to come before the root's own count, which is already checked against it.
    if (node.Type == DataType::SystemList && !in.ReadInt32(_maxListSize)) return false;
    if (!HasChildren(node.Type)) return true;

    int32_t count;
    // Each child takes at least its type byte, so a count above the bytes left is refused like one
    // above the root's limit.
    if (!in.ReadInt32(count) || count < 0 || count > _maxListSize || size_t(count) > in.BytesLeft()) return false;
    for (; count > 0; --count) {
        node.Childs.push_back(std::make_unique<DataNode>());
        // Needed for Leave, which finds the way up only by this pointer.
        node.Childs.back()->Parent = &node;
        if (!ReadNode(in, *node.Childs.back(), depth + 1)) return false;
    }
    return true;
}

template <class IDType>
auto BinaryFileFormatReader<IDType>::InfosAt(int index) const -> const DataNode* {
    return index >= 0 && index < Count() ? this->_currentNode->Childs[size_t(index)].get() : nullptr;
}

template <class IDType>
bool BinaryFileFormatReader<IDType>::ReadDateTime(IDType id, DateTime& time) const {
    int64_t ticks;
    if (!Read(id, ticks)) return false;
    // The writer stores the ticks in UTC, and the time is marked as such again.
    time = {ticks, DateKind::Utc};
    return true;
}
template <class IDType>
bool BinaryFileFormatReader<IDType>::ReadFloatString(IDType id, float& value) const {
    // Starts from the caller's value, so that a missing entry hands it back unchanged. Text that
    // is no number gives 0 and false.
    double number = value;
    bool isNumber = ReadDoubleString(id, number);
    value = float(number);
    return isNumber;
}
template <class IDType>
bool BinaryFileFormatReader<IDType>::ReadDoubleString(IDType id, double& value) const {
    std::string text;
    if (!Read(id, text)) return false;
    std::optional<double> number = ParseNumber(text);
    value = number.value_or(0);
    return number.has_value();
}

template <class IDType>
bool BinaryFileFormatReader<IDType>::Begin(DataType type, IDType id) {
    // Looks only at direct children and takes the first that fits; the position moves only then.
    for (const auto& child : this->_currentNode->Childs) {
        if (child->Type != type || child->ID != id) continue;
        this->_currentNode = child.get();
        return true;
    }
    return false;
}

template <class IDType>
bool BinaryFileFormatReader<IDType>::BeginDictionaryKeyValuePair(int index, uint8_t& key) {
    // The key is 0 whenever no pair is begun, so only the result tells that from a real key of 0.
    key = 0;
    const DataNode* pair = InfosAt(index);
    if (this->_currentNode->Type != DataType::DictionaryByte || !pair || pair->Type != DataType::DictionaryByteKey)
        return false;
    key = std::get<uint8_t>(pair->Content);
    // InfosAt gives a const node, so the same child is fetched again as one that can become the
    // current node.
    this->_currentNode = this->_currentNode->Childs[size_t(index)].get();
    return true;
}

// The definitions are in this source file, so code elsewhere can link only with the id types named
// here. A further one needs its three lines and an overload in ContentWriter and ContentReader.
template class BinaryFileFormat<uint8_t>;
template class BinaryFileFormat<int16_t>;
template class BinaryFileFormat<int32_t>;
template class BinaryFileFormatWriter<uint8_t>;
template class BinaryFileFormatWriter<int16_t>;
template class BinaryFileFormatWriter<int32_t>;
template class BinaryFileFormatReader<uint8_t>;
template class BinaryFileFormatReader<int16_t>;
template class BinaryFileFormatReader<int32_t>;
