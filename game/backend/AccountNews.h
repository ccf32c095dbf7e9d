#pragma once

/// The server does not know the account that is signed in, or not with this password.
struct AccountRefused {};

/// The server's database is older than what this device has heard from it.
struct ServerLostData {};
