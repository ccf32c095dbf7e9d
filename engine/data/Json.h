#pragma once

#include "engine/data/FormatError.h"
#include "engine/data/Type.h"

#include <string>
#include <string_view>

/// Writes and reads everything that has a description (see Type.h) as JSON. The same value always gives the
/// same text, and numbers read back exactly.
namespace Engine::Json {

/// Who a text is for. Reading takes all three.
enum class Dialect {
    File,   ///< people may look at it: one member to a line, indented by tabs, behind a byte-order mark
    Wire,   ///< for the server: no blanks; an integer that a double cannot hold is quoted
    Typed,  ///< no blanks; "$type" names the class of an object where it is a derived one
};

/// A text that is no JSON, or none that can be read: more than 100 levels deep or not in UTF-8.
struct ParseError : FormatError {
    using FormatError::FormatError;
};

/// JSON that holds something else than the type that is read from it.
struct ShapeError : FormatError {
    using FormatError::FormatError;
};

std::string Write(const Type& type, const void* value, Dialect dialect);
void Read(std::string_view text, const Type& type, void* value);

template <class T>
std::string Write(const T& value, Dialect dialect) {
    return Write(TypeOf<T>(), &value, dialect);
}

/// Reads into a value that exists: members that the text lacks stay as they are, and those that the class
/// lacks are skipped; lists, maps and objects behind pointers are made anew. An absent (null) text, list, map
/// or record reads as an empty one, but a text that is all null reads only as something that can be absent.
/// After a ShapeError the value may be read in part.
template <class T>
void Read(std::string_view text, T& value) {
    Read(text, TypeOf<T>(), &value);
}
template <class T>
T Read(std::string_view text) {
    T value{};
    Read(text, value);
    return value;
}

}  // namespace Engine::Json
