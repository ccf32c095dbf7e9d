#pragma once

#include <boost/describe/class.hpp>
#include <boost/describe/enum.hpp>

/// Lists what the rest of the program may know of a class by name: JSON, templates and everything else that
/// works with names read this one list. It stands inside the class, behind what it names:
///
///     struct Wheel : Part {
///         float radius = 0.3f;
///         std::vector<Spoke> spokes;
///         float mass() const;
///         void SetSlick(bool isSlick);
///         void OnHit();
///         ENGINE_DESCRIBE(Wheel, (Part), radius, spokes, mass, SetSlick, OnHit)
///     };
///
/// - A field is written and read under its name. What should be neither is not listed.
/// - A const function without arguments is a value that is written, and ignored when reading.
/// - A function "SetSlick" with one argument is a value "slick" that is read.
/// - Every function that returns nothing is a handler that a template can bind to an event.
///
/// A record may have a function `void OnRead()`, not listed, that runs when all its fields have been read.
///
/// Enums are described behind their definition by BOOST_DESCRIBE_ENUM(Gear, Neutral, First), inside a class
/// by BOOST_DESCRIBE_NESTED_ENUM.
#define ENGINE_DESCRIBE(Class, Bases, ...) BOOST_DESCRIBE_CLASS(Class, Bases, (__VA_ARGS__), (), ())
