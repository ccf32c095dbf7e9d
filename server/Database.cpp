#include "server/Database.h"

#include <algorithm>
#include <iterator>

#include <sqlite3.h>

namespace BackEnd {
namespace {

// Or all threads share a lock for each piece of memory, which nobody asks about. Only works before the first
// connection.
[[maybe_unused]] const int withoutStatistics = sqlite3_config(SQLITE_CONFIG_MEMSTATUS, 0);

}  // namespace

Database::Database(const std::filesystem::path& file, Use use, Sharing sharing) {
    const int flags = use == Use::Read ? SQLITE_OPEN_READONLY : SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE;
    const char* const system = sharing == Sharing::Open ? nullptr : "unix-excl";
    try {
        if (sqlite3_open_v2(file.c_str(), &connection, flags | SQLITE_OPEN_NOMUTEX, system) != SQLITE_OK)
            Fail();
        // Others hold the file only for moments: a developer who looks into it, or a server that is ending.
        sqlite3_busy_timeout(connection, 5000);
        if (use == Use::Read) {
            // Reads the file in memory, without a call of the system for each page. Larger ones work, too.
            Execute("PRAGMA mmap_size = 1073741824");
            return;
        }
        // The files beside it, which SQLite makes later, follow this one.
        std::filesystem::permissions(
            file, std::filesystem::perms::owner_read | std::filesystem::perms::owner_write);
        // With the log, a crash of the program loses nothing. Storage brings the log to the disk.
        Execute("PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL");
    } catch (...) {
        sqlite3_close_v2(connection);
        throw;
    }
}

Database::~Database() {
    for (const auto& [sql, statement] : statements) sqlite3_finalize(statement);
    sqlite3_close_v2(connection);
}

void Database::Execute(const char* sql) {
    if (sqlite3_exec(connection, sql, nullptr, nullptr, nullptr) != SQLITE_OK) Fail();
}

void Database::Fail() {
    const std::string message = std::string("The database failed: ") + sqlite3_errmsg(connection);
    const int code = sqlite3_errcode(connection);
    if (code == SQLITE_CORRUPT || code == SQLITE_NOTADB) throw Damaged(message);
    constexpr int unwritable[] = {SQLITE_FULL, SQLITE_IOERR_WRITE, SQLITE_IOERR_SHMSIZE,
                                  SQLITE_IOERR_SHMOPEN};
    if (std::ranges::find(unwritable, sqlite3_extended_errcode(connection)) != std::end(unwritable))
        throw NoRoom(message);
    throw std::runtime_error(message);
}

Database::Transaction::Transaction(Database& used) : database(used) {
    const bool onlyReads = sqlite3_db_readonly(database.connection, "main") == 1;
    database.Execute(onlyReads ? "BEGIN" : "BEGIN IMMEDIATE");
}

Database::Transaction::~Transaction() {
    // After some faults, such as a full disk, SQLite has rolled back by itself.
    if (isOpen) sqlite3_exec(database.connection, "ROLLBACK", nullptr, nullptr, nullptr);
}

void Database::Transaction::Commit() {
    database.Execute("COMMIT");
    isOpen = false;
}

Database::Statement::Statement(Database& used, std::string_view sql) : database(used) {
    if (const auto known = database.statements.find(sql); known != database.statements.end()) {
        statement = known->second;
        return;
    }
    if (sqlite3_prepare_v3(database.connection, sql.data(), static_cast<int>(sql.size()),
                           SQLITE_PREPARE_PERSISTENT, &statement, nullptr) != SQLITE_OK)
        database.Fail();
    database.statements.emplace(sql, statement);
}

Database::Statement::~Statement() {
    sqlite3_reset(statement);
    sqlite3_clear_bindings(statement);
}

// Texts and bytes need not be copied: they outlive the statement's use.
void Database::Statement::Bind(std::string_view text) {
    sqlite3_bind_text64(statement, ++bound, text.data() ? text.data() : "", text.size(), SQLITE_STATIC,
                        SQLITE_UTF8);
}
void Database::Statement::Bind(Bytes bytes) {
    sqlite3_bind_blob64(statement, ++bound, bytes.data.data(), bytes.data.size(), SQLITE_STATIC);
}
void Database::Statement::Bind(double number) {
    sqlite3_bind_double(statement, ++bound, number);
}
void Database::Statement::BindInteger(int64_t number) {
    sqlite3_bind_int64(statement, ++bound, number);
}
void Database::Statement::BindNull() {
    sqlite3_bind_null(statement, ++bound);
}

bool Database::Statement::Step() {
    const int result = sqlite3_step(statement);
    if (result != SQLITE_ROW && result != SQLITE_DONE) database.Fail();
    return result == SQLITE_ROW;
}

std::optional<int> Database::Statement::FindColumn(std::string_view name) {
    for (int column = 0; column < sqlite3_column_count(statement); ++column)
        if (sqlite3_column_name(statement, column) == name) return column;
    return {};
}
// A column that leads nowhere is one with a wrong name.
void Database::Statement::CheckColumns(int known) {
    if (known != sqlite3_column_count(statement))
        throw std::runtime_error(std::string("The record lacks a column of ") + sqlite3_sql(statement));
}
bool Database::Statement::IsNull(int column) {
    return sqlite3_column_type(statement, column) == SQLITE_NULL;
}
std::string Database::Statement::ReadText(int column) {
    const void* bytes = sqlite3_column_blob(statement, column);
    const int size = sqlite3_column_bytes(statement, column);
    return bytes ? std::string(static_cast<const char*>(bytes), static_cast<size_t>(size)) : std::string();
}
double Database::Statement::ReadNumber(int column) {
    return sqlite3_column_double(statement, column);
}
int64_t Database::Statement::ReadInteger(int column) {
    return sqlite3_column_int64(statement, column);
}

}  // namespace BackEnd
