#pragma once

#include <string>

/// What a phone knows of the country that it is in: codes of two letters, empty when it knows none. On a
/// computer its own settings take the place of the SIM card. There is one, a Service.
struct Telephony {
    static constexpr int cdma = 2;  ///< a type of phone whose network names no country that can be relied on

    std::string simCountryIso = CountryOfDevice();
    int phoneType = 0;
    std::string networkCountryIso;

    /// The best that it knows.
    const std::string& countryIso() const {
        return simCountryIso.empty() && phoneType != cdma ? networkCountryIso : simCountryIso;
    }

private:
    static std::string CountryOfDevice();
};
