#pragma once

namespace PrimitiveExt {

/// The nearest integer, halves to the even one; std::overflow_error when an int cannot hold it.
int ToInt(double number);

/// How many decimals the shortest text of a number has: 2 for 1.25.
int CountDecimals(float number);

}  // namespace PrimitiveExt
