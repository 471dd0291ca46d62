#pragma once

#include "Canvas.hpp"

#include <functional>
#include <map>
#include <string>

// What a ground is made of, seen in groups of marks in shades of its colour: tufts of grass, slabs
// of stone, drifts of snow. `share` gives a new number from 0 to 1 each time.
struct Surface
{
    void (*mark)(cairo_t* pen, const Color& ground, double x, double y,
                 const std::function<double()>& share);
    double density = 1; // of the groups
};

const std::map<std::string, Surface>& surfaces();
