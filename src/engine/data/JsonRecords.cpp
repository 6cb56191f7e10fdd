// Records to JSON trees and back, by the tables of the registry.
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/data/Digest.h"
#include "engine/data/Json.h"
#include "engine/data/NamedEntry.h"
#include "engine/data/Resources.h"

namespace engine {

namespace {

// A value of the wrong kind, with its place such as `rewards[2].count`.
struct WrongValue : JsonError {
    // Reason and Place are kept apart from the joined message, so that Within can build a new
    // message with a longer place.
    explicit WrongValue(const std::string& reason, std::string place = {})
        : JsonError(place.empty() ? reason : place + ": " + reason), Reason(reason), Place(std::move(place)) {}
    // Puts an outer step before the place as the error travels up: count within [2] gives
    // [2].count, and that within rewards gives rewards[2].count. No dot is added before a bracket
    // or an empty place.
    WrongValue Within(const std::string& outer) const {
        return WrongValue(Reason, outer + (Place.empty() || Place[0] == '[' ? "" : ".") + Place);
    }
    std::string Reason, Place;
};

// Quotes the value as JSON, cut to 60 bytes and three dots so that a large tree does not fill the
// message. It does not return, so callers may use the checked value right after the call.
[[noreturn]] void Refuse(std::string_view expected, const JsonTree& found) {
    std::string text = Json::Write(found);
    if (text.size() > 60) text = text.substr(0, 60) + "...";
    throw WrongValue(fmt::format("expected {}, found {}", expected, text));
}

bool SameWithoutCase(std::string_view a, std::string_view b) {
    // Sizes are compared first because std::equal reads as many characters of b as a has. Only A
    // to Z are folded; other bytes must match exactly.
    return a.size() == b.size() && std::equal(a.begin(), a.end(), b.begin(), [](char x, char y) {
               auto lower = [](char c) { return c >= 'A' && c <= 'Z' ? char(c + 32) : c; };
               return lower(x) == lower(y);
           });
}

// The JSON members of one class with its bases, and how to find them by key.
class RecordTable {
public:
    struct Member {
        // A view and not a copy: the text behind it must outlive the table, which stays until its
        // thread ends.
        std::string_view Key;
        const Field* Variable;  // one of the two
        const Property* Accessor;
        int Bases;  // steps from the class to the one that declares it
    };
    std::vector<Member> Members;

    static const RecordTable& Of(const ClassInfo& type) {
        // One for each thread: texts are also read by the worker.
        thread_local std::unordered_map<const ClassInfo*, std::unique_ptr<RecordTable>> tables;
        // Tables are built on first use and not removed, and each sits behind its own pointer. So
        // a caller can walk Members while nested values add tables for other classes.
        std::unique_ptr<RecordTable>& table = tables[&type];
        if (!table) table = std::make_unique<RecordTable>(type);
        return *table;
    }

    explicit RecordTable(const ClassInfo& type) {
        Add(type, 0);
        // Done once Members is complete, since the map holds positions in it. Of two members with
        // the same key the first is kept, so a base's comes before that of the derived class.
        for (size_t i = 0; i < Members.size(); ++i) _places.try_emplace(Members[i].Key, i);
    }

    // Texts mostly have the members as declared: `next` is tried first.
    const Member* Find(std::string_view key, size_t& next) const {
        // Tries the expected place, then the exact key, then the first key that differs only in
        // case. With members a, b, c and a text holding a and c: a is met at 0 and next becomes 1;
        // c is not at 1, the map gives 2, and next becomes 3.
        size_t place = next;
        if (place >= Members.size() || Members[place].Key != key) {
            auto exact = _places.find(key);
            if (exact != _places.end())
                place = exact->second;
            else
                place = size_t(std::find_if(Members.begin(), Members.end(),
                                            [&](const Member& member) { return SameWithoutCase(member.Key, key); }) -
                               Members.begin());
        }
        // An unknown key leaves next alone, so one extra member in the text does not spoil the
        // guess for those after it.
        if (place == Members.size()) return nullptr;
        next = place + 1;
        return &Members[place];
    }

private:
    void Add(const ClassInfo& type, int bases) {
        // Bases come first, so their members are also written first. If C derives from B and B
        // from A, the members of A get 2, those of B 1 and those of C 0.
        if (type.Base) Add(*type.Base, bases + 1);
        for (const Field& field : type.Fields)
            if (!field.Marks.Ignored) Members.push_back({field.JsonKey(), &field, nullptr, bases});
        for (const Property& property : type.Properties)
            if (!property.Marks.Ignored)
                Members.push_back({property.Marks.JsonKey.empty() ? property.Name : property.Marks.JsonKey, nullptr,
                                   &property, bases});
    }
    std::unordered_map<std::string_view, size_t> _places;
};

// Goes up one class at a time, because a base may lie at another address than the object derived
// from it. The count must come from the table of this same class, or the walk would run past the
// last base.
void* Declaring(const ClassInfo* type, int bases, void* owner) {
    for (; bases > 0; --bases, type = type->Base) owner = type->ToBase(owner);
    return owner;
}

// A logic_error and not a WrongValue: a class without registration is a mistake in the program,
// not in the text, so the handlers that add a place let it pass.
const ClassInfo& Registered(const ValueType& type) {
    if (const ClassInfo* found = type.Class()) return *found;
    throw std::logic_error(std::string("record not registered: ") + type.Cpp.name());
}

// ---- writing ----

JsonTree WriteValue(const ValueType& type, const void* value);

// Infinity has no JSON form; its text reads back.
JsonTree WriteNumber(double value) { return std::isfinite(value) ? JsonTree(value) : JsonTree(NumberText(value)); }

// The caller may hand over an object that already has members; WriteShared does so to have $type
// stand before the others.
JsonTree WriteRecord(const ClassInfo& type, void* record, JsonTree object = JsonTree::object()) {
    // Appending to the underlying container skips the search for an equal key that object[key]
    // would make for each member.
    auto& members = object.get_ref<JsonTree::object_t&>();
    for (const RecordTable::Member& member : RecordTable::Of(type).Members) {
        void* owner = Declaring(&type, member.Bases, record);
        if (member.Variable) {
            members.emplace_back(member.Key, WriteValue(*member.Variable->Type, member.Variable->Address(owner)));
        } else {
            // A property has no address to read from, so its getter fills a temporary value of the
            // property's type, which is freed at the end of this round.
            std::shared_ptr<void> value = member.Accessor->Type->Make();
            member.Accessor->Get(owner, value.get());
            members.emplace_back(member.Key, WriteValue(*member.Accessor->Type, value.get()));
        }
    }
    return object;
}

JsonTree WriteShared(const ValueType& type, const void* value) {
    std::type_index actual = typeid(void);
    void* record = type.GetShared(value, actual);
    if (!record) return nullptr;
    // A record of exactly the declared class is written without a mark, since ReadShared falls
    // back on that class. Only another actual class needs $type, and it must be registered to have
    // a name to write.
    if (actual == type.Element->Cpp) return WriteValue(*type.Element, record);
    const ClassInfo* info = Registry::FindClass(actual);
    if (!info) throw std::logic_error(std::string("record not registered: ") + actual.name());
    return WriteRecord(*info, record, {{"$type", std::string(info->Name)}});
}

// JSON keys are texts, so other kinds are turned into one: an enumeration's value 3 becomes "3".
// ReadMap passes the text through Read to get the key back. A key for which AsText finds no text
// makes value() throw.
std::string WriteKey(const ValueType& type, const void* key) {
    switch (type.Kind) {
        case ValueKind::Text: return *static_cast<const std::string*>(key);
        case ValueKind::Enumeration: return std::to_string(type.GetNumber(key));
        default: return Json::AsText(WriteValue(type, key)).value();
    }
}

JsonTree WriteValue(const ValueType& type, const void* value) {
    switch (type.Kind) {
        case ValueKind::Bool: return *static_cast<const bool*>(value);
        case ValueKind::Int32: return *static_cast<const int32_t*>(value);
        case ValueKind::Int64: return *static_cast<const int64_t*>(value);
        case ValueKind::Float:
            // By way of the text: 0.1 stays 0.1 instead of growing to 0.10000000149011612.
            return WriteNumber(*ParseNumber(NumberText(*static_cast<const float*>(value))));
        case ValueKind::Double: return WriteNumber(*static_cast<const double*>(value));
        case ValueKind::Text: return *static_cast<const std::string*>(value);
        case ValueKind::Vector2:
        case ValueKind::Vector3:
        case ValueKind::Vector4:
        case ValueKind::Color: {
            const ValueType& number = TypeOf<float>();
            JsonTree object = JsonTree::object();
            const char* names = type.Kind == ValueKind::Color ? "rgba" : "xyzw";
            // The number of parts follows from the size: a Vector2 of 8 bytes gives 8 / 4 = 2, so
            // x and y. This needs types made of nothing but floats, in the order of the letters.
            for (size_t i = 0; i < type.Size / sizeof(float); ++i)
                object[std::string(1, names[i])] = WriteValue(number, static_cast<const float*>(value) + i);
            return object;
        }
        case ValueKind::Enumeration: return type.GetNumber(value);
        case ValueKind::Asset: {
            // Only the name is stored. ReadAsset hands that text to Resources::Load as the path,
            // and turns null back into an empty pointer.
            std::shared_ptr<Asset> asset = type.GetAsset(value);
            return asset ? JsonTree(asset->Name()) : JsonTree(nullptr);
        }
        case ValueKind::Record: return WriteRecord(Registered(type), const_cast<void*>(value));
        case ValueKind::SharedRecord: return WriteShared(type, value);
        case ValueKind::Optional: {
            // Starts as null and stays so when ForEach has nothing to visit; the reader clears the
            // optional on null.
            JsonTree result;
            type.ForEach(const_cast<void*>(value),
                         [&](const void*, void* inner) { result = WriteValue(*type.Element, inner); });
            return result;
        }
        case ValueKind::List: {
            JsonTree list = JsonTree::array();
            type.ForEach(const_cast<void*>(value),
                         [&](const void*, void* element) { list.push_back(WriteValue(*type.Element, element)); });
            return list;
        }
        case ValueKind::Map: {
            JsonTree object = JsonTree::object();
            auto& members = object.get_ref<JsonTree::object_t&>();
            type.ForEach(const_cast<void*>(value), [&](const void* key, void* element) {
                // Appended without looking for an equal key, as in WriteRecord, and so in the
                // order in which ForEach visits them.
                members.emplace_back(WriteKey(*type.Key, key), WriteValue(*type.Element, element));
            });
            return object;
        }
        case ValueKind::Json: return *static_cast<const JsonTree*>(value);
        case ValueKind::Custom: {
            JsonTree tree;
            type.WriteJson(value, tree);
            return tree;
        }
        // These kinds are not stored. Read leaves their values untouched, so the null written here
        // does not erase anything later.
        case ValueKind::None:
        case ValueKind::Reference:
        case ValueKind::Binding: return nullptr;
    }
    return nullptr;
}

// ---- reading ----

class Reader {
public:
    // Both pointers may be null and are kept as given, so what they point to must outlive the
    // reader.
    Reader(const TypeNames* types, const ValueReader* first) : _types(types), _first(first) {}

    void Read(const JsonTree& tree, const ValueType& type, void* value) const {
        // The hook is asked before the kind is looked at, and true means it has filled the value
        // itself. Elements, contents of optionals and map keys are read through this method too,
        // so it can also step in deep inside a tree.
        if (_first && (*_first)(tree, type, value)) return;
        switch (type.Kind) {
            case ValueKind::Bool: return Set<bool>(value, Json::AsFlag(tree), "a flag", tree);
            case ValueKind::Int32: return ReadInt32(tree, type, value);
            case ValueKind::Int64: return Set<int64_t>(value, Json::AsInteger(tree), "an integer", tree);
            case ValueKind::Float: return Set<float>(value, Json::AsNumber(tree), "a number", tree);
            case ValueKind::Double: return Set<double>(value, Json::AsNumber(tree), "a number", tree);
            case ValueKind::Text:
                // A text is copied straight from the tree, without the temporary that AsText would
                // make; other kinds of JSON go through AsText or are refused.
                if (tree.is_string())
                    *static_cast<std::string*>(value) = tree.get_ref<const std::string&>();
                else
                    Set<std::string>(value, Json::AsText(tree), "a text", tree);
                return;
            case ValueKind::Vector2:
            case ValueKind::Vector3:
            case ValueKind::Vector4: return ReadNumbers(tree, "xyzw", value, type.Size / sizeof(float));
            case ValueKind::Color: return ReadColor(tree, *static_cast<Color*>(value));
            case ValueKind::Enumeration: return ReadEnumeration(tree, type, value);
            case ValueKind::Asset: return ReadAsset(tree, type, value);
            case ValueKind::Record: return ReadRecord(tree, Registered(type), value);
            case ValueKind::SharedRecord: return ReadShared(tree, type, value);
            case ValueKind::Optional:
                // Null empties the optional. Otherwise Append provides the place for the content,
                // which is then read like a value of its own.
                if (tree.is_null()) return type.Clear(value);
                return Read(tree, *type.Element, type.Append(value));
            case ValueKind::List: return ReadList(tree, type, value);
            case ValueKind::Map: return ReadMap(tree, type, value);
            case ValueKind::Json: *static_cast<JsonTree*>(value) = tree; return;
            case ValueKind::Custom: return ReadOwnForm(tree, type, value);
            case ValueKind::None:
            case ValueKind::Reference:
            case ValueKind::Binding: return;
        }
    }

private:
    template <class T, class Found>
    static void Set(void* value, const std::optional<Found>& found, std::string_view expected, const JsonTree& tree) {
        // Refuse leaves by an exception, so the target is written only when something was found
        // and keeps its old value otherwise.
        if (!found) Refuse(expected, tree);
        *static_cast<T*>(value) = T(*found);
    }

    static void ReadInt32(const JsonTree& tree, const ValueType& type, void* value) {
        std::optional<int64_t> number = Json::AsInteger(tree);
        // For an unsigned field 4000000000 is accepted and stored as the bits of -294967296. That
        // is also how WriteValue writes it, so negative numbers must be accepted for unsigned
        // fields as well.
        int64_t most = type.IsUnsigned ? int64_t(UINT32_MAX) : INT32_MAX;  // unsigned ones are written by the same bits
        if (!number || *number < INT32_MIN || *number > most) Refuse("an integer of 32 bits", tree);
        *static_cast<int32_t*>(value) = int32_t(*number);
    }

    // As a list or as an object with one-letter members.
    void ReadNumbers(const JsonTree& tree, const char* names, void* value, size_t count) const {
        float* numbers = static_cast<float*>(value);
        // A short list sets the first parts and leaves the rest: [1, 2] for a Vector3 sets x and y
        // and keeps z. A longer one is refused. An object likewise leaves the parts it does not
        // name.
        if (tree.is_array() && tree.size() <= count) {
            for (size_t i = 0; i < tree.size(); ++i) Read(tree[i], TypeOf<float>(), numbers + i);
        } else if (tree.is_object()) {
            for (size_t i = 0; i < count; ++i)
                if (const JsonTree* number = Json::Member(tree, std::string_view(names + i, 1)))
                    Read(*number, TypeOf<float>(), numbers + i);
        } else
            Refuse("a vector", tree);
    }

    // Also as "#RRGGBB" or "#RRGGBBAA".
    void ReadColor(const JsonTree& tree, Color& color) const {
        if (!tree.is_string()) return ReadNumbers(tree, "rgba", &color, 4);
        std::string digits = tree.get<std::string>();
        // Checked before the alpha is added: "#ff8000" has 7 characters, becomes "#ff8000ff" with
        // 9, and is read as 0xff8000ff. A lone "#" passes this test but fails on its length. Eight
        // hex digits always fit into 32 bits.
        bool isHex = digits.starts_with('#') && digits.find_first_not_of("0123456789abcdefABCDEF", 1) == digits.npos;
        if (digits.size() == 7) digits += "ff";
        if (!isHex || digits.size() != 9) Refuse("a color", tree);
        color = Color::FromHex(uint32_t(std::stoul(digits.substr(1), nullptr, 16)));
    }

    static void ReadEnumeration(const JsonTree& tree, const ValueType& type, void* value) {
        std::optional<int64_t> number = Json::AsInteger(tree);
        const EnumInfoTable* table = type.Enumeration();
        // Names are tried only when the value is not a number. A number is not compared with the
        // table, so one without a name is stored as it is.
        if (!number && table && tree.is_string()) number = table->Parse(tree.get_ref<const std::string&>());
        if (!number) Refuse(table ? "a value of " + std::string(table->Name) : "an enumeration's value", tree);
        type.SetNumber(value, *number);
    }

    static void ReadAsset(const JsonTree& tree, const ValueType& type, void* value) {
        // A value without a text form and an empty text both mean no asset, and the pointer is
        // emptied. A path that is given but finds nothing is an error instead.
        std::string path = Json::AsText(tree).value_or("");
        std::shared_ptr<Asset> asset = path.empty() ? nullptr : Resources::Load(type.AssetClass, path);
        if (!asset && !path.empty()) throw WrongValue(fmt::format("no {} {}", type.Name(), path));
        type.SetAsset(value, asset);
    }

    static void ReadOwnForm(const JsonTree& tree, const ValueType& type, void* value) {
        // A WrongValue passes unchanged to keep its Place; as a plain exception its place would be
        // buried in the reason. Other exceptions become a WrongValue, so that the readers further
        // out can add their keys to it.
        try {
            type.ReadJson(tree, value);
        } catch (const WrongValue&) {
            throw;
        } catch (const std::exception& error) {
            throw WrongValue(error.what());
        }
    }

    // An object for a list marked with IndexedBy is read by entry names, unless it has $values:
    // that is a wrapped list, which ReadList unpacks.
    void ReadMember(const JsonTree& tree, const Field& field, void* value) const {
        // An array with one entry for each value of an enumeration may name its entries.
        if (tree.is_object() && field.Marks.IndexedBy != typeid(void) && !tree.contains("$values"))
            return ReadNamedEntries(tree, field, value);
        // What the constructor put into a nested record goes; a null leaves it.
        if (field.Type->Kind == ValueKind::Record) field.Type->Clear(value);
        Read(tree, *field.Type, value);
    }

    void ReadNamedEntries(const JsonTree& tree, const Field& field, void* value) const {
        for (auto& [key, entry] : tree.items()) {
            // NamedEntry lengthens a list that is too short, where the type can grow. The list is
            // not cleared first, so entries the text does not name keep their values.
            void* target = NamedEntry(field, value, key);
            if (!target) throw WrongValue("no such entry", key);
            Read(entry, *field.Type->Element, target);
        }
    }

    void ReadRecord(const JsonTree& tree, const ClassInfo& type, void* record) const {
        if (!tree.is_object()) Refuse("an object", tree);
        const RecordTable& table = RecordTable::Of(type);
        // The text leads, not the table: members it does not mention keep what the record already
        // holds, and keys without a member, as $type usually is, are passed over.
        size_t next = 0;
        for (const auto& [key, value] : tree.get_ref<const JsonTree::object_t&>()) {
            const RecordTable::Member* member = table.Find(key, next);
            if (!member) continue;
            void* owner = Declaring(&type, member->Bases, record);
            try {
                if (member->Variable) {
                    // Null is passed on only to kinds that have a meaning for it. For others, such
                    // as a number, {"count": null} leaves the field as it was.
                    if (!value.is_null() || CanBeAbsent(*member->Variable->Type))
                        ReadMember(value, *member->Variable, member->Variable->Address(owner));
                } else if (member->Accessor->Set && !value.is_null()) {
                    // Read into a temporary first, so the setter runs once with the whole value
                    // and not at all when reading fails. Properties without a setter are skipped,
                    // and so are nulls.
                    std::shared_ptr<void> read = member->Accessor->Type->Make();
                    Read(value, *member->Accessor->Type, read.get());
                    member->Accessor->Set(owner, read.get());
                }
            } catch (const WrongValue& error) {
                // Thrown as a new error with this key in front; each level on the way out adds its
                // own. Members read before the failure keep their new values.
                throw error.Within(key);
            }
        }
    }
    static bool CanBeAbsent(const ValueType& type) {
        // Lists and maps ask this too: a null element of a kind not named here is left as it was
        // made.
        return type.Kind == ValueKind::SharedRecord || type.Kind == ValueKind::Optional ||
               type.Kind == ValueKind::Asset || type.Kind == ValueKind::Json || type.Kind == ValueKind::Custom ||
               type.Kind == ValueKind::Reference;
    }

    void ReadShared(const JsonTree& tree, const ValueType& type, void* value) const {
        // Emptied first, so that null and an unknown type both end with no record. A new one is
        // then made instead of filling the old, which other pointers may still share.
        type.MakeShared(value, nullptr);
        if (tree.is_null()) return;
        const ClassInfo* made = &Registered(*type.Element);
        if (const JsonTree* mark = Json::Member(tree, "$type")) {
            made = NamedType(*mark, *made);
            // An unknown type costs only this record: it stays empty with a warning, and the rest
            // of the text is still read.
            if (!made) return Log::WarningOnce("unknown type {} in a text", mark->dump());
        }
        type.MakeShared(value, made);
        std::type_index actual = typeid(void);
        ReadRecord(tree, *made, type.GetShared(value, actual));
    }

    // Only what the caller lists, or else what the declared type allows: texts come from outside.
    const ClassInfo* NamedType(const JsonTree& mark, const ClassInfo& declared) const {
        if (!mark.is_string()) return nullptr;
        std::string_view name = mark.get_ref<const std::string&>();
        // With a list from the caller, the mark is a key into it and the listed text is the name
        // to look for. A mark that is not listed is refused even if a class of that name is
        // registered.
        if (_types) {
            auto listed = _types->find(name);
            if (listed == _types->end()) return nullptr;
            name = listed->second;
        }
        // Is(declared) matters because the record will be held by a pointer to the declared class.
        // These conditions apply to names from the caller's list as well.
        for (const ClassInfo* type : Registry::Classes())
            if (type->Name == name && !type->IsComponent && type->Create && type->Is(declared)) return type;
        return nullptr;
    }

    void ReadList(const JsonTree& given, const ValueType& type, void* value) const {
        const JsonTree* typed = Json::Member(given, "$values");  // {"$type": ..., "$values": [...]}
        const JsonTree& tree = typed ? *typed : given;
        if (!tree.is_array()) Refuse("a list", tree);
        type.Clear(value);
        size_t index = 0;
        auto read = [&](void* element) {
            try {
                // A null that is skipped still uses up its element: [1, null, 3] gives three
                // numbers, the middle one as Append made it.
                if (!tree[index].is_null() || CanBeAbsent(*type.Element)) Read(tree[index], *type.Element, element);
            } catch (const WrongValue& error) {
                throw error.Within(fmt::format("[{}]", index));
            }
            ++index;
        };
        // Each element is read before the next is appended, since growing may move the earlier
        // ones and make their addresses useless. A type without Append has a fixed size: surplus
        // values in the text are ignored, and elements without a value stay as Clear left them.
        if (type.Append) {
            while (index < tree.size()) read(type.Append(value));
        } else {
            type.ForEach(value, [&](const void*, void* element) {
                if (index < tree.size()) read(element);
            });
        }
    }

    void ReadMap(const JsonTree& tree, const ValueType& type, void* value) const {
        if (!tree.is_object()) Refuse("an object", tree);
        type.Clear(value);
        // Text keys are used as they stand. For other kinds one key object is made and overwritten
        // in each round.
        std::shared_ptr<void> made = type.Key->Kind == ValueKind::Text ? nullptr : type.Key->Make();
        for (const auto& [text, element] : tree.get_ref<const JsonTree::object_t&>()) {
            if (text == "$type") continue;
            try {
                const void* key = &text;
                // The key's text is wrapped as a JSON text and read as the key's type, so "3" can
                // become the number 3.
                if (made) Read(text, *type.Key, made.get()), key = made.get();
                // Inserted before the null check, so {"a": null} in a map of numbers still has the
                // key a, with the value Insert gave it.
                void* place = type.Insert(value, key);
                if (!element.is_null() || CanBeAbsent(*type.Element)) Read(element, *type.Element, place);
            } catch (const WrongValue& error) {
                throw error.Within(text);
            }
        }
    }

    const TypeNames* _types;
    const ValueReader* _first;
};

}  // namespace

JsonTree Json::ToTree(const ValueType& type, const void* value) { return WriteValue(type, value); }

void Json::FromTree(const JsonTree& tree, const ValueType& type, void* value, const TypeNames* types,
                    const ValueReader* reader) {
    // Reads in place and does not undo: after an exception the value may be partly filled. Callers
    // that need all or nothing should read into a fresh value.
    Reader(types, reader).Read(tree, type, value);
}

void JsonForm<std::vector<uint8_t>>::Write(const std::vector<uint8_t>& bytes, JsonTree& tree) {
    tree = ToBase64({reinterpret_cast<const char*>(bytes.data()), bytes.size()});
}
void JsonForm<std::vector<uint8_t>>::Read(const JsonTree& tree, std::vector<uint8_t>& bytes) {
    std::string decoded;
    // Null leaves decoded empty and so clears the bytes; anything else must be a text that
    // decodes. The error from Refuse passes through ReadOwnForm with its type intact.
    if (!tree.is_null() && !(tree.is_string() && FromBase64(tree.get_ref<const std::string&>(), decoded)))
        Refuse("bytes as base64", tree);
    bytes.assign(decoded.begin(), decoded.end());
}

void Json::Read(std::string_view text, const ValueType& type, void* value, const TypeNames* types) {
    // Empty text is not valid JSON, but for these two kinds it counts as nothing given: the value
    // is left as it was, not cleared.
    if (text.empty() && (type.Kind == ValueKind::SharedRecord || type.Kind == ValueKind::Optional)) return;
    FromTree(Parse(text), type, value, types);
}

}  // namespace engine
