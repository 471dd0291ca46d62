#pragma once

#include "Canvas.hpp"

#include <nlohmann/json.hpp>

#include <utility>

using json = nlohmann::ordered_json;

// The layers of a picture that are drawn with a pen; the artist's own comment tells their keys.
void paintPath(Canvas&, const json& layer);
void paintGlow(Canvas&, const json& layer);
void paintRays(Canvas&, const json& layer);
void paintHills(Canvas&, const json& layer);
void paintClouds(Canvas&, const json& layer);

// A panel, a button, a bar: a rounded rectangle with rings around it, and light on its upper edge.
void paintPanel(Canvas&, const json& style);
// How far its corners reach in, for stretching: left, bottom, right, top.
json panelSlices(const json& style, const json& size);

void useColor(cairo_t* pen, const Color& color);
// One colour, or several from top to bottom.
void useFill(cairo_t* pen, const json& fill, double top, double bottom);
double number(const json& from, const char* key, double otherwise);
std::pair<double, double> place(const json& layer, double x, double y);
