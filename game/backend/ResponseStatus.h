#pragma once

#include "engine/data/Describe.h"

namespace Quorvex::Net {

/// How a request ended. The numbers travel.
enum class ResponseStatus {
    INVALID_RESPONSE = 0,  ///< the answer lacks what it must hold, or the server has a problem
    SUCCESS = 1,
    INVALID_CREDENTIALS = 2,  ///< wrong password, or an account is needed
    INVALID_ACCESS_TOKEN = 3,
    DEVICE_NOT_VERIFIED = 4,
    DEVICE_BANNED = 5,
    EXTERNAL_SERVICE_TIMEOUT = 6,
    OLD_VERSION = 7,
    USER_MESSAGE = 8,
    WRONG_PARAMETERS = 9,
    FAILED = 10,  ///< refused, or the answer cannot be read
    BELONGS_TO_OTHER_USER = 11,
    WEBREQUEST_ERROR = 12,  ///< there was no usable answer; the server never says this
};

BOOST_DESCRIBE_ENUM(ResponseStatus, INVALID_RESPONSE, SUCCESS, INVALID_CREDENTIALS, INVALID_ACCESS_TOKEN,
                    DEVICE_NOT_VERIFIED, DEVICE_BANNED, EXTERNAL_SERVICE_TIMEOUT, OLD_VERSION, USER_MESSAGE,
                    WRONG_PARAMETERS, FAILED, BELONGS_TO_OTHER_USER, WEBREQUEST_ERROR)

}  // namespace Quorvex::Net
