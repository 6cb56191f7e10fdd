#pragma once
#include <memory>
#include <variant>
#include <vector>

#include "backend/cache/EncryptedStream.h"
#include "engine/core/Time.h"
#include "foundation/Engine.h"

// A small tree of typed values. Each is found by its id and type, not by its place, so that old files stay
// readable while the tree grows. Ids are unsigned bytes, or signed with 16 or 32 bits.
template <class IDType>
class BinaryFileFormat {
public:
    enum class DataType : uint8_t {
        Null = 0,
        SystemList = 1 /* the root */,
        Bool = 20,
        Byte,
        Int16,
        Int32,
        Int64,
        String,
        ArrayBool = 40,
        ArrayByte,
        ArrayInt16,
        ArrayInt32,
        ArrayInt64,
        List = 80,
        DictionaryByte,
        DictionaryByteKey,
    };
    // What a node can hold. The type of a value decides the node's.
    using Value = std::variant<std::monostate, bool, uint8_t, int16_t, int32_t, int64_t, std::string, std::vector<bool>,
                               std::vector<uint8_t>, std::vector<int16_t>, std::vector<int32_t>, std::vector<int64_t>>;
    struct DataNode {
        DataNode* Parent = nullptr;
        DataType Type = DataType::SystemList;
        IDType ID = 0;
        Value Content;
        std::vector<std::unique_ptr<DataNode>> Childs;
    };

    void Clear();

protected:
    BinaryFileFormat() { Clear(); }
    bool Leave(DataType type);  // to the parent, from a node of this type only

    std::unique_ptr<DataNode> _dataNode;  // the root
    DataNode* _currentNode = nullptr;
};

// Writes into the node that was begun last. What does not belong there is left out without a word: values
// of a dictionary stand in its pairs, and each key comes once.
template <class IDType>
class BinaryFileFormatWriter : public BinaryFileFormat<IDType> {
    using Base = BinaryFileFormat<IDType>;

public:
    using typename Base::DataType;
    using typename Base::Value;

    template <class T>
        requires std::is_constructible_v<Value, std::in_place_type_t<T>>
    void Write(IDType id, T value) {
        AddValue(id, Value(std::in_place_type<T>, std::move(value)));
    }
    void WriteDateTime(IDType id, DateTime time) { Write(id, time.ToUtc().Ticks); }
    void WriteFloatString(IDType id, float value);    // 7 digits
    void WriteDoubleString(IDType id, double value);  // 15 digits

    void BeginList(IDType id) { Begin(DataType::List, id); }
    void EndList() { this->Leave(DataType::List); }
    void BeginDictionaryKeyTypeByte(IDType id) { Begin(DataType::DictionaryByte, id); }
    void EndDictionary() { this->Leave(DataType::DictionaryByte); }
    void BeginDictionaryKeyValuePair(uint8_t key);
    void EndDictionaryKeyValuePair() { this->Leave(DataType::DictionaryByteKey); }

    std::string SaveToByteArray() const;

private:
    void AddValue(IDType id, Value value);
    bool Add(DataType type, IDType id, Value value = {});
    void Begin(DataType type, IDType id);
};

// Looks among the children of the node that was begun last, at first the root. Every question answers
// whether there was such a thing; what is not there leaves the caller's value.
template <class IDType>
class BinaryFileFormatReader : public BinaryFileFormat<IDType> {
    using Base = BinaryFileFormat<IDType>;

public:
    using typename Base::DataNode;
    using typename Base::DataType;
    using typename Base::Value;

    bool Read(std::string block);  // the whole tree, or not at all

    int Count() const { return int(this->_currentNode->Childs.size()); }
    const DataNode* InfosAt(int index) const;  // none: out of range
    IDType IDAt(int index) const { return InfosAt(index) ? InfosAt(index)->ID : 0; }
    DataType DataTypeAt(int index) const { return InfosAt(index) ? InfosAt(index)->Type : DataType::Null; }
    Value DataAt(int index) const { return InfosAt(index) ? InfosAt(index)->Content : Value(); }
    uint8_t DictionaryKeyAt(int index) const {
        return DataTypeAt(index) == DataType::DictionaryByteKey ? std::get<uint8_t>(InfosAt(index)->Content) : 0;
    }

    template <class T>
        requires std::is_constructible_v<Value, std::in_place_type_t<T>>
    bool Read(IDType id, T& value) const {
        for (const auto& child : this->_currentNode->Childs)
            if (child->ID == id && std::holds_alternative<T>(child->Content) &&
                child->Type != DataType::DictionaryByteKey)
                return Take(std::get<T>(child->Content), value);
        return false;
    }
    bool ReadDateTime(IDType id, DateTime& time) const;
    bool ReadFloatString(IDType id, float& value) const;  // 0 where the text is no number
    bool ReadDoubleString(IDType id, double& value) const;

    bool BeginList(IDType id) { return Begin(DataType::List, id); }
    bool EndList() { return this->Leave(DataType::List); }
    bool BeginDictionaryKeyTypeByte(IDType id) { return Begin(DataType::DictionaryByte, id); }
    bool EndDictionary() { return this->Leave(DataType::DictionaryByte); }
    bool BeginDictionaryKeyValuePair(int index, uint8_t& key);
    bool EndDictionaryKeyValuePair() { return this->Leave(DataType::DictionaryByteKey); }

private:
    template <class T>
    static bool Take(const T& stored, T& value) {
        value = stored;
        return true;
    }
    // A list that is long enough keeps what lies beyond.
    template <class T>
    static bool Take(const std::vector<T>& stored, std::vector<T>& values) {
        if (values.size() < stored.size()) values.resize(stored.size());
        std::copy(stored.begin(), stored.end(), values.begin());
        return true;
    }
    bool Begin(DataType type, IDType id);
    bool ReadNode(EncryptedStreamReader& in, DataNode& node, int depth);

    int32_t _maxListSize = 0;  // most children of any node, as the file says
};
