#pragma once

#include <cstdint>
#include <filesystem>
#include <map>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <tuple>
#include <type_traits>
#include <vector>

struct sqlite3;
struct sqlite3_stmt;

namespace BackEnd {

/// Bytes for a column that holds no text.
struct Bytes {
    std::string_view data;
};

/// A connection to an SQLite file, for one thread at a time. SQL texts consist of the program's own words,
/// with a ? for each value. Everything raises a std::runtime_error that names no values.
class Database {
public:
    /// What is read of a row: a tuple, or the plain value when there is one column.
    template <class... Columns>
    using Row = std::conditional_t<sizeof...(Columns) == 1, std::tuple_element_t<0, std::tuple<Columns...>>,
                                   std::tuple<Columns...>>;

    enum class Use { Change, Read };
    /// Whether other programs may look into the file meanwhile. That takes a little room beside it.
    enum class Sharing { Open, OwnProgram };

    /// Raised when the file is none of SQLite's, or broken.
    struct Damaged : std::runtime_error {
        using runtime_error::runtime_error;
    };
    /// Raised when the disk takes nothing more.
    struct NoRoom : std::runtime_error {
        using runtime_error::runtime_error;
    };

    /// Opens the file; to change it, also makes it. All who have it open in one program share it alike.
    explicit Database(const std::filesystem::path& file, Use use = Use::Change,
                      Sharing sharing = Sharing::Open);
    ~Database();
    Database(const Database&) = delete;

    /// All that is read and changed while it exists happens at once. Without Commit nothing has changed.
    class Transaction {
    public:
        explicit Transaction(Database& database);
        ~Transaction();
        Transaction(const Transaction&) = delete;

        void Commit();

    private:
        Database& database;
        bool isOpen = true;
    };

    /// Runs several statements without values.
    void Execute(const char* sql);

    /// Runs a statement that reads nothing.
    template <class... Values>
    void Run(std::string_view sql, const Values&... values) {
        Statement statement(*this, sql);
        (statement.Bind(values), ...);
        statement.Step();
    }

    /// Reads rows, with a type for each column: numbers, enums, texts. Bytes are read as text, nothing as an
    /// empty text or 0.
    template <class... Columns, class... Values>
    std::vector<Row<Columns...>> Select(std::string_view sql, const Values&... values) {
        Statement statement(*this, sql);
        (statement.Bind(values), ...);
        std::vector<Row<Columns...>> rows;
        while (statement.Step()) rows.push_back(statement.template Read<Columns...>());
        return rows;
    }

    /// Reads the first row; none when there is none.
    template <class... Columns, class... Values>
    std::optional<Row<Columns...>> Find(std::string_view sql, const Values&... values) {
        Statement statement(*this, sql);
        (statement.Bind(values), ...);
        if (!statement.Step()) return {};
        return statement.template Read<Columns...>();
    }

private:
    /// A prepared statement, taken from those that were used before.
    class Statement {
    public:
        Statement(Database& database, std::string_view sql);
        ~Statement();
        Statement(const Statement&) = delete;

        void Bind(std::string_view text);
        void Bind(Bytes bytes);
        void Bind(double number);
        void BindInteger(int64_t number);
        void BindNull();
        template <class Integer>
        requires std::is_integral_v<Integer> || std::is_enum_v<Integer>
        void Bind(Integer number) { BindInteger(static_cast<int64_t>(number)); }
        template <class Value>
        void Bind(const std::optional<Value>& value) {
            value ? Bind(*value) : BindNull();
        }

        /// Goes to the next row; false behind the last one.
        bool Step();

        template <class... Columns>
        Row<Columns...> Read() {
            column = 0;
            return Row<Columns...>{ReadColumn<Columns>()...};
        }

    private:
        template <class Column>
        Column ReadColumn() {
            if constexpr (std::is_same_v<Column, std::string>)
                return ReadText();
            else if constexpr (std::is_floating_point_v<Column>)
                return static_cast<Column>(ReadNumber());
            else
                return static_cast<Column>(ReadInteger());
        }
        std::string ReadText();
        double ReadNumber();
        int64_t ReadInteger();

        Database& database;
        sqlite3_stmt* statement;
        int bound = 0;   // values so far
        int column = 0;  // the next one to read
    };

    [[noreturn]] void Fail();

    sqlite3* connection = nullptr;
    std::map<std::string, sqlite3_stmt*, std::less<>> statements;  ///< all that were ever used, by their SQL
};

}  // namespace BackEnd
