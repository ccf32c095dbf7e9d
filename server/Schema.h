#pragma once

#include "server/Database.h"

namespace BackEnd {

/// Makes the tables of the server's database, and brings those of older servers up to date. All times of day
/// in them are milliseconds since 1970 UTC. Raises Database::TooNew.
void MakeTables(Database& database);

}  // namespace BackEnd
