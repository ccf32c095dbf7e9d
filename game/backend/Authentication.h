#pragma once

#include "engine/data/Describe.h"

namespace ZarvoNet {

/// What an account may do.
enum class Authentication { User, Moderator, Admin };

BOOST_DESCRIBE_ENUM(Authentication, User, Moderator, Admin)

}  // namespace ZarvoNet
