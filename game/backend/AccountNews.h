#pragma once

/// The server does not know the account that is signed in, or not with this password.
struct AccountRefused {};

/// The server has started anew. Its database may be that of an earlier day.
struct ServerStarted {};

/// The server's database is older than what this device has heard from it.
struct ServerLostData {};
