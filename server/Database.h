#pragma once

#include "engine/data/Json.h"

#include <cstdint>
#include <filesystem>
#include <map>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <tuple>
#include <type_traits>
#include <utility>
#include <vector>

#include <boost/mp11/algorithm.hpp>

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
    /// What is read of a row: a value, a described record, or a tuple that is taken apart at once.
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
    /// Raised when a newer server has made the file.
    struct TooNew : std::runtime_error {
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

    /// Reads rows as described records, where each column goes to the field of its name, or with a type for
    /// each of up to three columns. Bytes are read as text; nothing as an empty text or 0, or as none where
    /// the type has that; what is neither number nor text, from JSON.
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
            static_assert(sizeof...(Columns) <= 3, "Describe a record for these columns");
            if constexpr ((Engine::Detail::Described<Columns> && ...)) {
                return ReadRecord<Columns...>();
            } else {
                return [&]<size_t... column>(std::index_sequence<column...>) {
                    return Row<Columns...>{ReadColumn<Columns>(column)...};
                }
                (std::index_sequence_for<Columns...>());
            }
        }

    private:
        template <class Record>
        Record ReadRecord() {
            using namespace boost::describe;
            Record record;
            int read = 0;
            boost::mp11::mp_for_each<describe_members<Record, mod_public | mod_inherited>>([&](auto field) {
                const auto column = FindColumn(field.name);
                if (!column) return;
                auto& value = record.*field.pointer;
                value = ReadColumn<std::remove_reference_t<decltype(value)>>(*column);
                ++read;
            });
            CheckColumns(read);
            return record;
        }
        template <class Column>
        Column ReadColumn(int column) {
            if constexpr (std::is_same_v<Column, std::string>)
                return ReadText(column);
            else if constexpr (std::is_floating_point_v<Column>)
                return static_cast<Column>(ReadNumber(column));
            else if constexpr (std::is_integral_v<Column> || std::is_enum_v<Column>)
                return static_cast<Column>(ReadInteger(column));
            else if constexpr (requires(Column value) { value.has_value(); })
                return IsNull(column) ? Column() : ReadColumn<typename Column::value_type>(column);
            else
                return Engine::Json::Read<Column>(ReadText(column));
        }
        std::optional<int> FindColumn(std::string_view name);
        void CheckColumns(int known);
        bool IsNull(int column);
        std::string ReadText(int column);
        double ReadNumber(int column);
        int64_t ReadInteger(int column);

        Database& database;
        sqlite3_stmt* statement;
        int bound = 0;  // values so far
    };

    [[noreturn]] void Fail();

    sqlite3* connection = nullptr;
    std::map<std::string, sqlite3_stmt*, std::less<>> statements;  ///< all that were ever used, by their SQL
};

}  // namespace BackEnd
