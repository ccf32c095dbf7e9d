#pragma once

#include <algorithm>

#include <boost/describe/members.hpp>
#include <boost/mp11/algorithm.hpp>

namespace ZarvoNet {

/// Takes the larger value of each field of a described record: what has been counted or reached stays so.
template <class T>
void TakeLarger(T& mine, const T& other) {
    using Fields = boost::describe::describe_members<T, boost::describe::mod_public>;
    boost::mp11::mp_for_each<Fields>(
        [&](auto field) { mine.*field.pointer = std::max(mine.*field.pointer, other.*field.pointer); });
}

}  // namespace ZarvoNet
