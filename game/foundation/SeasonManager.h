/*
 * Tells whether today is one of a set of special days. Single days go through IsDay, a range whose
 * two ends are the same, and seasons through IsBetween. Nothing is stored: each question reads the
 * clock again, so two answers may differ around midnight.
 */
#pragma once

#include "engine/core/DateTime.h"

/// Special days and seasons by the device's date in UTC.
class SeasonManager {
public:
    static Engine::DateTime now();

    static bool isNewYear();  ///< from five minutes before midnight until four in the morning
    static bool isNationalHugDay() { return IsDay(1, 21); }
    static bool isWorldCancerDay() { return IsDay(2, 4); }
    static bool isDarwinDay() { return IsDay(2, 12); }
    static bool isValentinesDay() { return IsDay(2, 14); }
    static bool isInternationalWomensDay() { return IsDay(3, 8); }
    static bool isPiDay() { return IsDay(3, 14); }
    static bool isSaintPatricksDay() { return IsDay(3, 17); }
    static bool isEpilepsyDay() { return IsDay(3, 26); }
    static bool isAprilFoolsDay() { return IsDay(4, 1); }
    static bool isEarthDay() { return IsDay(4, 22); }
    static bool isStarWarsDay() { return IsDay(5, 4); }
    static bool isGeekPrideDay() { return IsDay(5, 25); }
    static bool isIndependenceDay() { return IsDay(6, 4); }
    static bool isSwedenNationalDay() { return IsDay(6, 6); }
    static bool isFuzzyDay() { return IsDay(8, 10); }
    // Day 256 is 13 September, or 12 September in a leap year.
    static bool isProgrammersDay() { return now().dayOfYear() == 256; }
    static bool isHalloween() { return IsBetween(10, 24, 11, 3); }
    static bool isInternationalMensDay() { return IsDay(11, 19); }
    // Split at the new year because IsBetween puts both ends into today's year; a single range
    // from December to January would match no day.
    static bool isChristmas() { return IsBetween(12, 20, 12, 31) || IsBetween(1, 1, 1, 5); }
    static bool isChristmasEve() { return IsDay(12, 24); }
    static bool isChristmasDay() { return IsDay(12, 25); }

private:
    static bool IsDay(int month, int day) { return IsBetween(month, day, month, day); }
    // Both ends belong to the range.
    static bool IsBetween(int firstMonth, int firstDay, int lastMonth, int lastDay);
};
