#include "Ground.hpp"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <fstream>

void Cells::save(const Canvas& ground, const std::filesystem::path& target) const
{
    // Each cell keeps a little of its neighbours around it, so that no seam shows when the view is
    // scaled.
    constexpr int margin = 4;
    const int count = columns * rows, each = (count + int(sheets.size()) - 1) / int(sheets.size());
    const int width = ground.width() / columns, height = ground.height() / rows;
    const int across = std::max(1, 2048 / (width + 2 * margin + 8));
    for (size_t sheet = 0; sheet < sheets.size(); ++sheet) {
        const int first = int(sheet) * each, last = std::min(count, first + each);
        Canvas all(across * (width + 2 * margin),
                   (last - first + across - 1) / across * (height + 2 * margin));
        const std::filesystem::path path = target / (sheets[sheet] + ".plist");
        json list{{"image", path.stem().string() + ".jpg"}};
        for (int i = first; i < last; ++i) {
            const int x = (i - first) % across * (width + 2 * margin) + margin;
            const int y = (i - first) / across * (height + 2 * margin) + margin;
            cairo_t* pen = all.pen();
            cairo_save(pen);
            cairo_rectangle(pen, x - margin, y - margin, width + 2 * margin, height + 2 * margin);
            cairo_clip(pen);
            cairo_set_source_surface(pen, ground.surface(), x - i % columns * width,
                                     y - i / columns * height);
            cairo_pattern_set_extend(cairo_get_source(pen), CAIRO_EXTEND_PAD);
            cairo_paint(pen);
            cairo_restore(pen);
            list["frames"][fmt::format(fmt::runtime(name), i + 1)] = {x, y, width, height};
        }
        all.savePhoto(path.parent_path() / (path.stem().string() + ".jpg"));
        std::ofstream(path) << list.dump() << '\n';
    }
}

TileMap::TileMap(int across, int up, int size)
    : columns(across),
      rows(up),
      tile(size),
      blocked(size_t(across * up))
{}

void TileMap::block(double x, double y, double width, double height)
{
    const int top = rows - int(std::ceil((y + height) / tile)), bottom = rows - 1 - int(y / tile);
    for (int row = std::max(0, top); row <= std::min(rows - 1, bottom); ++row)
        for (int column = std::max(0, int(x / tile));
             column < std::min<double>(columns, (x + width) / tile); ++column)
            blocked[size_t(row * columns + column)] = true;
}

static double distance(const TileMap::Line& line, double x, double y)
{
    double nearest = 1e9;
    for (size_t i = 1; i < line.size(); ++i) {
        const auto [ax, ay] = line[i - 1];
        const auto [bx, by] = line[i];
        const double dx = bx - ax, dy = by - ay, length = std::max(1e-6, dx * dx + dy * dy);
        const double share = std::clamp(((x - ax) * dx + (y - ay) * dy) / length, 0.0, 1.0);
        nearest = std::min(nearest, std::hypot(ax + dx * share - x, ay + dy * share - y));
    }
    return nearest;
}

std::string TileMap::text(const std::string& up) const
{
    const int height = rows * tile;
    std::string map = fmt::format(
        R"(<?xml version="1.0" encoding="UTF-8"?>
<map version="1.0" orientation="orthogonal" renderorder="right-down" width="{}" height="{}" tilewidth="{}" tileheight="{}">
 <tileset firstgid="1" name="meta" tilewidth="{}" tileheight="{}" tilecount="2" columns="2">
  <image source="{}meta.png" width="{}" height="{}"/>
  <tile id="0"><properties><property name="blocked" value="true"/></properties></tile>
  <tile id="1"><properties><property name="road" value="true"/></properties></tile>
 </tileset>
 <layer name="meta" width="{}" height="{}">
  <data encoding="csv">
)",
        columns, rows, tile, tile, tile, tile, up, 2 * tile, tile, columns, rows);
    for (int row = 0; row < rows; ++row) {
        for (int column = 0; column < columns; ++column) {
            const double x = (column + 0.5) * tile, y = height - (row + 0.5) * tile;
            const bool road = std::ranges::any_of(
                lines, [&](const Line& line) { return distance(line, x, y) < roadWidth / 2; });
            map += blocked[size_t(row * columns + column)] ? '1' : road ? '2' : '0';
            if (row + 1 < rows || column + 1 < columns) map += ',';
        }
        map += '\n';
    }
    map += "  </data>\n </layer>\n";
    for (size_t i = 0; i < lines.size(); ++i) {
        const auto [startX, startY] = lines[i].front();
        map += fmt::format(" <objectgroup name=\"enemyline{}\">\n  <object id=\"{}\" x=\"{}\" "
                           "y=\"{}\"><polyline points=\"",
                           i + 1, i + 1, startX, height - startY);
        for (const auto& [x, y] : lines[i]) map += fmt::format("{},{} ", x - startX, startY - y);
        map.back() = '"';
        map += "/></object>\n </objectgroup>\n";
    }
    return map + "</map>\n";
}
