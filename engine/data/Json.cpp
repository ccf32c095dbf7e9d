/*
 * Writes values as JSON and reads them back, guided only by a Type that describes them at run
 * time. Writer walks type and value together and appends to one text. Reading takes two passes:
 * Scanner first checks encoding and grammar to the end, then Reader goes through the text again
 * from the start and stores each value through its type. So a ParseError comes before anything is
 * changed, while a ShapeError can leave earlier fields already set. Both passes share the
 * scanner's position, which each step must leave right behind what it has read.
 */
#include "engine/data/Json.h"

#include "engine/data/Unicode.h"

#include <algorithm>
#include <bit>
#include <charconv>
#include <tuple>

namespace Engine::Json {
namespace {

// Writing and reading call themselves again for each level, so this bounds the stack that they
// use.
constexpr int maximumDepth = 100;
// Counts over one whole read, not for each list, so nested lists share it.
constexpr int maximumElements = 100'000;
constexpr std::string_view byteOrderMark = "\xEF\xBB\xBF";
constexpr std::string_view replacementCharacter = "\xEF\xBF\xBD";
constexpr std::string_view typeKey = "$type";

// The number of bytes of the character that a text starts with; 0 when it is not UTF-8.
size_t CharacterLength(std::string_view text) {
    const auto byte = [&](size_t i) { return static_cast<unsigned char>(text[i]); };
    const unsigned char first = byte(0);
    if (first < 0x80) return 1;
    const size_t length = first >= 0xF0 ? 4 : first >= 0xE0 ? 3 : 2;
    if (first < 0xC2 || first > 0xF4 || text.size() < length) return 0;
    // No character may be written longer than it need be, be half of a pair or lie beyond the last one.
    const unsigned char least = first == 0xE0 ? 0xA0 : first == 0xF0 ? 0x90 : 0x80;
    // ED A0 80 would be D800, half of a pair, so behind ED the second byte may go up to 9F only.
    const unsigned char most = first == 0xED ? 0x9F : first == 0xF4 ? 0x8F : 0xBF;
    if (byte(1) < least || byte(1) > most) return 0;
    for (size_t i = 2; i < length; ++i)
        if ((byte(i) & 0xC0) != 0x80) return 0;
    return length;
}

// Keeps no note of whether an entry is the first in its brackets: the last character of the text
// tells. A written text ends in a quote, so a bracket inside it does not mislead.
class Writer {
public:
    explicit Writer(Dialect textDialect) : dialect(textDialect) {
        if (dialect == Dialect::File) text = byteOrderMark;
    }

    std::string text;

    void Write(const Type& type, const void* value) {
        switch (type.kind) {
            case Type::Kind::Value:
                return WriteValue(static_cast<const ValueType&>(type), value);
            case Type::Kind::Record:
                return WriteRecord(static_cast<const RecordType&>(type), value);
            case Type::Kind::List:
                return WriteList(static_cast<const ListType&>(type), value);
            case Type::Kind::Map:
                return WriteMap(static_cast<const MapType&>(type), value);
            case Type::Kind::Optional: {
                const auto& optional = static_cast<const OptionalType&>(type);
                const void* present = optional.Get(value);
                return present ? Write(optional.element(), present) : void(text += "null");
            }
            case Type::Kind::Asset:
            case Type::Kind::Reference:
            case Type::Kind::Event:
                throw std::logic_error("Assets, references and events have no JSON");
        }
    }

private:
    void WriteValue(const ValueType& type, const void* value) {
        const std::string written = type.ToText(value);
        // A number whose text has an n in it is a word, not digits, and JSON has no number for it.
        // Integers are quoted on the wire when a reader that keeps numbers as doubles would change
        // them. ReadValue accepts quotes around both.
        const bool isQuoted =
            type.form == ValueType::Form::Text || type.form == ValueType::Form::Enumerator ||
            (type.form == ValueType::Form::Number && written.find('n') != written.npos) ||
            (type.form == ValueType::Form::Integer && dialect == Dialect::Wire && !FitsDouble(written));
        isQuoted ? WriteText(written) : void(text += written);
    }

    static bool FitsDouble(std::string_view digits) {
        if (digits.starts_with('-')) digits.remove_prefix(1);
        uint64_t magnitude = 0;
        std::from_chars(digits.data(), digits.data() + digits.size(), magnitude);
        // A double holds 53 binary digits from the first 1 to the last. 9007199254740993 needs 54
        // and does not fit, while 2 to the power of 60 needs one. Zero is tested first, as it
        // would be shifted by 64 bits, which is undefined.
        return magnitude == 0 || std::bit_width(magnitude >> std::countr_zero(magnitude)) <= 53;
    }

    void WriteRecord(const RecordType& declared, const void* object) {
        const RecordType* type = &declared;
        // From here type and object go together: the fields of the resolved type must be used with
        // the address that came with it.
        if (dialect == Dialect::Typed) std::tie(type, object) = declared.Resolve(object);
        Open('{');
        if (type != &declared) {
            WriteKey(typeKey);
            WriteText(type->name);
        }
        for (const Field& field : type->fields) {
            if (!field.canGet) continue;
            WriteKey(field.name);
            field.Get(object, [&](const void* value) { Write(field.type(), value); });
        }
        Close('}');
    }

    void WriteMap(const MapType& type, const void* map) {
        Open('{');
        type.ForEach(map, [&](const void* key, const void* value) {
            WriteKey(type.key.ToText(key));
            Write(type.element(), value);
        });
        Close('}');
    }

    void WriteList(const ListType& type, const void* list) {
        Open('[');
        type.ForEach(list, [&](const void* value) {
            BeginEntry();
            Write(type.element(), value);
        });
        Close(']');
    }

    void Open(char bracket) {
        if (++depth > maximumDepth) throw std::logic_error("Too many levels for JSON");
        text += bracket;
    }
    void BeginEntry() {
        if (text.back() != '{' && text.back() != '[') text += ',';
        BreakLine();
    }
    void WriteKey(std::string_view key) {
        BeginEntry();
        WriteText(key);
        text += dialect == Dialect::File ? ": " : ":";
    }
    void Close(char bracket) {
        // The depth falls first so that the closing bracket stands as far in as the line that
        // opened it. An empty list stays [] on one line.
        --depth;
        if (text.back() != '{' && text.back() != '[') BreakLine();
        text += bracket;
    }
    void BreakLine() {
        if (dialect == Dialect::File) text.append(1, '\n').append(static_cast<size_t>(depth), '\t');
    }

    void WriteText(std::string_view value) {
        text += '"';
        while (!value.empty()) {
            const size_t length = CharacterLength(value);
            // Unsigned, because bytes of longer characters can be negative as char and would pass
            // for control characters.
            const auto character = static_cast<unsigned char>(value.front());
            if (length == 0) {
                text += replacementCharacter;
            } else if (character == '"' || character == '\\') {
                text.append({'\\', value.front()});
            } else if (character < ' ') {
                WriteControlCharacter(character);
            } else {
                text += value.substr(0, length);
            }
            // A broken byte counts as one, so the loop moves on and the next byte is judged
            // afresh.
            value.remove_prefix(std::max<size_t>(length, 1));
        }
        text += '"';
    }
    void WriteControlCharacter(unsigned char character) {
        constexpr std::string_view codes = "\b\f\n\r\t", letters = "bfnrt", digits = "0123456789abcdef";
        const size_t known = codes.find(static_cast<char>(character));
        if (known != codes.npos)
            text.append({'\\', letters[known]});
        else
            text.append("\\u00").append({digits[character >> 4], digits[character & 15]});
    }

    const Dialect dialect;
    int depth = 0;
};

// Walks through a text and raises a ParseError at the first thing that is no JSON. Boost.JSON 1.81 will not
// do: it reads one double in ten with another last digit, and refuses texts that were cut inside a character.
class Scanner {
public:
    explicit Scanner(std::string_view json) : text(json) {
        // The byte order mark is passed over and start remembers the place behind it, so columns
        // in error texts do not count it.
        if (text.starts_with(byteOrderMark)) position = byteOrderMark.size();
        start = position;
    }

    size_t position = 0;

    // The whole text is checked before anything is read from it.
    void Check() {
        for (size_t i = position, length; i < text.size(); i += length) {
            length = CharacterLength(text.substr(i));
            if (length == 0) Fail(i, "a character is not UTF-8");
        }
        Skip();
        // Peek gives 0 for the end but also for a zero character in the text, so the position
        // decides.
        if (Peek() != '\0' || position < text.size()) Fail("the text should have ended");
        // Goes back for the reading pass; depth is 0 again, as each closed bracket has lowered it.
        position = start;
    }

    // The first character behind blanks; 0 at the end.
    char Peek() {
        // Moves past the blanks for good, so callers can use position as the place of that
        // character.
        position = std::min(text.find_first_not_of(" \t\n\r", position), text.size());
        return position < text.size() ? text[position] : '\0';
    }

    // Serves both to check the grammar and to pass over members that no field wants.
    void Skip() {
        switch (Peek()) {
            case '{':
                return ForEachMember([this](std::string_view) { Skip(); });
            case '[':
                return ForEachElement([this] { Skip(); });
            case '"':
                return void(ReadText());
            default:
                ReadWord();
        }
    }

    template <class Function>
    void ForEachMember(const Function& function) {
        ForEachEntry('{', '}', [&] {
            if (Peek() != '"') Fail("a name in quotes was expected");
            const std::string key = ReadText();
            if (Peek() != ':') Fail("a colon was expected");
            ++position;
            // The function must read exactly the value, since a comma or the closing bracket is
            // looked for next. The key lives only during this call.
            function(key);
        });
    }

    template <class Function>
    void ForEachElement(const Function& function) {
        ForEachEntry('[', ']', function);
    }

    // The next value as it stands in the text.
    std::string_view ReadRaw() {
        Peek();
        const size_t begin = position;
        Skip();
        return text.substr(begin, position - begin);
    }

    // A number, true, false or null.
    std::string_view ReadWord() {
        Peek();
        const size_t end = std::min(text.find_first_of(" \t\n\r,:{}[]\"", position), text.size());
        const std::string_view word = text.substr(position, end - position);
        // Also catches a comma before a closing bracket: in [1,] the word at ] is empty.
        if (word.empty()) Fail("a value was expected");
        if (word != "true" && word != "false" && word != "null" && !IsNumber(word))
            Fail("a value is misspelt");
        position = end;
        return word;
    }

    std::string ReadText() {
        std::string value;
        // Starts on the opening quote. ReadEscape stops on the last character of its sequence,
        // which this step then passes.
        for (++position; position < text.size(); ++position) {
            const char character = text[position];
            if (character == '"') {
                ++position;
                return value;
            }
            if (static_cast<unsigned char>(character) < ' ') Fail("a text holds a control character");
            if (character == '\\')
                ReadEscape(value);
            else
                value += character;
        }
        Fail("a text does not end");
    }

    // "line 2, column 5"
    std::string Describe(size_t place) const {
        const std::string_view before = text.substr(start, place - start);
        // The length in bytes of the last line so far. Without a line break rfind gives npos, and
        // adding 1 makes it 0, which takes the whole text. The column counts characters, so a
        // letter of two bytes counts once.
        const size_t line = before.substr(before.rfind('\n') + 1).size();
        return "line " + std::to_string(std::ranges::count(before, '\n') + 1) + ", column " +
               std::to_string(CountCharacters(before.substr(before.size() - line)) + 1);
    }

private:
    [[noreturn]] void Fail(std::string_view what) const { Fail(position, what); }
    [[noreturn]] void Fail(size_t place, std::string_view what) const {
        throw ParseError("Invalid JSON at " + Describe(place) + ": " + std::string(what));
    }

    template <class Function>
    void ForEachEntry(char open, char close, const Function& function) {
        if (++depth > maximumDepth) Fail("there are too many levels");
        do {
            // Passes the opening bracket in the first round and a comma in later ones. The caller
            // must stand on the bracket.
            ++position;
            // Only right behind the opening bracket may the closing one follow without an entry.
            if (text[position - 1] == open && Peek() == close) break;
            function();
        } while (Peek() == ',');
        if (Peek() != close) Fail("a comma or the closing bracket was expected");
        ++position;
        --depth;
    }

    static bool IsNumber(std::string_view word) {
        const auto skipDigits = [&] {
            const size_t count = std::min(word.find_first_not_of("0123456789"), word.size());
            word.remove_prefix(count);
            return count > 0;
        };
        const auto skip = [&](std::string_view characters) {
            const bool isThere = !word.empty() && characters.find(word.front()) != characters.npos;
            if (isThere) word.remove_prefix(1);
            return isThere;
        };
        skip("-");
        // A leading 0 stands alone: in 012 the rest, 12, is left over and the last line refuses
        // it.
        if (!skip("0") && !skipDigits()) return false;
        if (skip(".") && !skipDigits()) return false;
        // The sign may be missing, so its result is dropped; the digits may not.
        if (skip("eE") && (skip("+-"), !skipDigits())) return false;
        return word.empty();
    }

    void ReadEscape(std::string& value) {
        // Letter and code match by position. At the end of the text the letter is 0, which is not
        // among them.
        constexpr std::string_view letters = "\"\\/bfnrt", codes = "\"\\/\b\f\n\r\t";
        const char letter = ++position < text.size() ? text[position] : '\0';
        if (letter == 'u') return ReadCode(value);
        const size_t known = letters.find(letter);
        if (known == letters.npos) Fail("an escape sequence is unknown");
        value += codes[known];
    }

    void ReadCode(std::string& value) {
        uint32_t code = ReadHexadecimal();
        const bool startsPair = code >= 0xD800 && code < 0xDC00;
        if (startsPair && text.substr(position + 1).starts_with("\\u")) {
            const size_t firstEnd = position;
            position += 2;
            const uint32_t second = ReadHexadecimal();
            // D83D and DE00 give 10000 + F400 + 200 = 1F600, all in hexadecimal. When the second
            // is no lower half, going back to firstEnd lets it be read again on its own, so it is
            // not lost.
            if (second >= 0xDC00 && second < 0xE000)
                code = 0x10000 + ((code - 0xD800) << 10) + (second - 0xDC00);
            else
                position = firstEnd;
        }
        // Half a pair stands for nothing: whoever wrote it cut a text in the middle of a character.
        code >= 0xD800 && code < 0xE000 ? void(value += replacementCharacter) : AppendCharacter(value, code);
    }

    // Reads the four digits behind the position and moves to the last one.
    uint32_t ReadHexadecimal() {
        uint32_t code = 0;
        const std::string_view digits = text.substr(std::min(position + 1, text.size()), 4);
        const char* end = digits.data() + digits.size();
        if (digits.size() < 4 || std::from_chars(digits.data(), end, code, 16).ptr != end)
            Fail("four hexadecimal digits were expected");
        position += 4;
        return code;
    }

    std::string_view text;
    size_t start = 0;
    int depth = 0;
};

// Stores a checked text in values. Because the constructor checks all of it, the methods can tell
// a value by its first character: n is null, t or f a flag, a quote a text.
class Reader {
public:
    explicit Reader(std::string_view text) : scanner(text) { scanner.Check(); }

    void ReadRoot(const Type& type, void* value) {
        // Only an optional can be null as a whole; within the value ReadNull decides.
        if (scanner.Peek() == 'n' && type.kind != Type::Kind::Optional) Fail("something");
        Read(type, value);
    }

private:
    void Read(const Type& type, void* value) {
        if (scanner.Peek() == 'n') return ReadNull(type, value);
        switch (type.kind) {
            case Type::Kind::Value:
                return ReadValue(static_cast<const ValueType&>(type), value);
            case Type::Kind::Record:
                return ReadRecord(static_cast<const RecordType&>(type), value);
            case Type::Kind::List:
                return ReadList(static_cast<const ListType&>(type), value);
            case Type::Kind::Map:
                return ReadMap(static_cast<const MapType&>(type), value);
            case Type::Kind::Optional:
                return ReadOptional(static_cast<const OptionalType&>(type), value);
            case Type::Kind::Asset:
            case Type::Kind::Reference:
            case Type::Kind::Event:
                throw std::logic_error("Assets, references and events have no JSON");
        }
    }

    void ReadNull(const Type& type, void* value) {
        if (type.kind == Type::Kind::Value) {
            const ValueType::Form form = static_cast<const ValueType&>(type).form;
            if (form != ValueType::Form::Text && form != ValueType::Form::Json) Fail("a value");
        }
        scanner.Skip();
        type.Replace(value, [](void*) {});
    }

    void ReadValue(const ValueType& type, void* value) {
        using Form = ValueType::Form;
        // Takes objects and lists too, so it comes before the checks on brackets.
        if (type.form == Form::Json) return void(type.Parse(scanner.ReadRaw(), value));
        const size_t start = scanner.position;
        const char first = scanner.Peek();
        const bool isFlag = first == 't' || first == 'f';
        // Quoted texts suit all but flags, so that integers and numbers which Writer has quoted
        // get through to Parse. Bare words that are no flag are numbers; for an enumerator, Parse
        // decides whether it takes one.
        const bool fits = first == '"' ? type.form != Form::Flag
                          : isFlag     ? type.form == Form::Flag
                                       : type.form != Form::Flag && type.form != Form::Text;
        if (first == '{' || first == '[' || !fits ||
            !type.Parse(first == '"' ? scanner.ReadText() : std::string(scanner.ReadWord()), value)) {
            // Reading may have moved past the value, so the error goes back to point at it.
            scanner.position = start;
            Fail(Describe(type.form));
        }
    }

    static std::string_view Describe(ValueType::Form form) {
        switch (form) {
            case ValueType::Form::Flag:
                return "true or false";
            case ValueType::Form::Integer:
                return "a whole number that is not too large";
            case ValueType::Form::Number:
                return "a number that is not too large";
            case ValueType::Form::Text:
                return "a text of the right form";
            case ValueType::Form::Enumerator:
                return "the name of a value";
            case ValueType::Form::Json:
                return "any value";
        }
        return {};
    }

    void ReadRecord(const RecordType& type, void* record) {
        if (scanner.Peek() != '{') Fail("an object");
        scanner.ForEachMember([&](std::string_view name) {
            const Field* field = type.FindField(name);
            // Unknown names are passed over. Fields that the text does not name are not touched.
            if (!field) return scanner.Skip();
            // Put back after the value, so that an error later in the outer record names its own
            // field and not one of an inner record.
            const auto outer = std::exchange(place, {&type, field});
            field->Set(record, [&](void* value) { Read(field->type(), value); });
            place = outer;
        });
        type.FinishReading(record);
    }

    // A few characters can stand for an element that takes hundreds of bytes.
    void CountElement() {
        if (++elements > maximumElements) Fail("a shorter list");
    }

    void ReadMap(const MapType& type, void* map) {
        if (scanner.Peek() != '{') Fail("an object");
        type.Replace(map, [&](void* fresh) {
            scanner.ForEachMember([&](std::string_view key) {
                CountElement();
                if (!type.Set(fresh, key, [&](void* value) { Read(type.element(), value); }))
                    Fail("another key");
            });
        });
    }

    void ReadList(const ListType& type, void* list) {
        if (scanner.Peek() != '[') Fail("a list");
        type.Replace(list, [&](void* fresh) {
            size_t count = 0;
            scanner.ForEachElement([&] {
                CountElement();
                // count tells Append the index of the element; a false result means that the list
                // did not take it.
                if (!type.Append(fresh, count++, [&](void* value) { Read(type.element(), value); }))
                    Fail("a shorter list");
            });
        });
    }

    void ReadOptional(const OptionalType& type, void* optional) {
        const Type& declared = type.element();
        const RecordType* derived =
            type.holdsDerived ? FindDerived(static_cast<const RecordType&>(declared)) : nullptr;
        if (derived) {
            void* object = derived->Create();
            // The optional takes the object before it is read, so it has been handed over if
            // reading throws. It gets the address of the declared part, which can differ from that
            // of the whole object, while ReadRecord needs the latter.
            type.Adopt(optional, derived->Cast(object, static_cast<const RecordType&>(declared).id));
            return ReadRecord(*derived, object);
        }
        void* value = type.Create(optional);
        // No object was made from the declared type alone, so the text has to name one.
        if (!value) Fail("an object that names its type");
        Read(declared, value);
    }

    // The type that the object at the position names; none when it names none. Only registered types that
    // derive from the declared one are ever created.
    const RecordType* FindDerived(const RecordType& declared) {
        if (scanner.Peek() != '{') return nullptr;
        // The name may stand behind other members, so the object is walked through once and then
        // read again from here.
        const size_t start = scanner.position;
        std::string name;
        scanner.ForEachMember([&](std::string_view key) {
            if (key == typeKey && scanner.Peek() == '"')
                name = scanner.ReadText();
            else
                scanner.Skip();
        });
        scanner.position = start;
        if (name.empty()) return nullptr;
        const RecordType* derived = RecordType::Find(name);
        // Without the second test a registered but unrelated type would be cast to the declared
        // one.
        if (!derived || !derived->isA(declared.id)) Fail("an object of another type");
        return derived;
    }

    [[noreturn]] void Fail(std::string_view expected) {
        scanner.Peek();
        std::string message =
            "The JSON at " + scanner.Describe(scanner.position) + " should be " + std::string(expected);
        if (place.field) message += " for " + place.record->name + "::" + place.field->name;
        throw ShapeError(message);
    }

    struct Place {
        const RecordType* record = nullptr;
        const Field* field = nullptr;
    };

    Scanner scanner;
    Place place;       // what is being read, for error texts
    int elements = 0;  // of all lists and maps so far
};

}  // namespace

std::string Write(const Type& type, const void* value, Dialect dialect) {
    Writer writer(dialect);
    writer.Write(type, value);
    // text is a member, so it would be copied without the move.
    return std::move(writer.text);
}

void Read(std::string_view text, const Type& type, void* value) {
    Reader(text).ReadRoot(type, value);
}

}  // namespace Engine::Json
