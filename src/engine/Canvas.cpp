/*
 * Keeps the last frame in a texture and redraws only where the next one differs. An update sums up
 * what falls on each cell of the picture, compares the sums with those of the last frame, joins
 * the differing cells into areas and draws the list once for each area, clipped to it. The sums in
 * cells_ belong to what picture_ holds, so the two must change together. Showing the picture is a
 * separate step, which copies the texture to the window.
 */
#include "engine/Canvas.hpp"

#include "engine/Guard.hpp"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <cstring>

namespace engine {

static std::shared_ptr<SDL_Texture> makeTarget(SDL_Renderer* renderer, int width, int height)
{
    SDL_Texture* const texture = SDL_CreateTexture(renderer, SDL_PIXELFORMAT_RGBA32,
                                                   SDL_TEXTUREACCESS_TARGET, width, height);
    if (!texture) throw Error(fmt::format("nothing can be drawn on: {}", SDL_GetError()));
    return {texture, SDL_DestroyTexture};
}

// A missing texture counts as one of the wrong size, so callers need a single test before they
// make a new one.
static bool hasSize(SDL_Texture* texture, int width, int height)
{
    int ownWidth = 0;
    int ownHeight = 0;
    return texture && SDL_QueryTexture(texture, nullptr, nullptr, &ownWidth, &ownHeight) == 0 &&
           ownWidth == width && ownHeight == height;
}

// --- What has changed

static void mix(std::uint64_t& sum, std::uint64_t value)
{
    // The result depends on the order of the values, as it must: the same triangles drawn in
    // another order may look different. The shift brings the upper bits down, where the next
    // multiplication spreads them again.
    sum = (sum ^ value) * 0x9E3779B97F4A7C15u;
    sum ^= sum >> 32;
}

static std::uint64_t sumOf(const SDL_Vertex& corner)
{
    std::uint64_t parts[2];
    Uint32 color;
    // The two floats of a point are taken as 64 raw bits, so even the smallest movement changes
    // the sum.
    std::memcpy(&parts[0], &corner.position, sizeof parts[0]);
    std::memcpy(&parts[1], &corner.tex_coord, sizeof parts[1]);
    std::memcpy(&color, &corner.color, sizeof color);
    std::uint64_t sum = color;
    mix(sum, parts[0]);
    mix(sum, parts[1]);
    return sum;
}

// Textures carry a number that changes with their pixels: another one may lie at the same address.
static std::uint64_t sumOf(const DrawList::Piece& piece)
{
    // Both layer numbers share one value: layer 2 filled from layer 3 gives 131. They stay
    // distinct while the filling's number is below 64.
    std::uint64_t sum = static_cast<std::uint64_t>(piece.layer * 64 + piece.filling.layer);
    mix(sum, static_cast<std::uint64_t>(piece.blend));
    if (piece.filling.texture)
        mix(sum, reinterpret_cast<std::uintptr_t>(SDL_GetTextureUserData(piece.filling.texture)));
    // The cast to 32 bits keeps a negative y from spilling its sign into the half that holds x.
    mix(sum, static_cast<std::uint64_t>(piece.clip.x) << 32 ^ static_cast<Uint32>(piece.clip.y));
    mix(sum, static_cast<std::uint64_t>(piece.clip.w) << 32 ^ static_cast<Uint32>(piece.clip.h));
    return sum;
}

static int columnsOf(int pixels, int cellSize)
{
    // Rounds up, so that a partly filled cell at the edge counts: 100 pixels make (100 + 31) / 32
    // = 4 cells.
    return (pixels + cellSize - 1) / cellSize;
}

// Mixes each triangle, in drawing order, into every cell that the box around it reaches within the
// clip. A box may reach cells that its triangle misses, which costs some drawing but loses no
// change.
Canvas::Cells Canvas::sumUp(const DrawList& list) const
{
    const int columns = columnsOf(list.width, cellSize);
    Cells cells(static_cast<std::size_t>(columns * columnsOf(list.height, cellSize)));
    for (const DrawList::Piece& piece : list.pieces) {
        // An empty clip would also give the clamp below an upper bound under its lower one.
        if (piece.clip.w <= 0 || piece.clip.h <= 0) continue;
        const std::uint64_t look = sumOf(piece);
        const SDL_Vertex* const corners = list.corners.data() + piece.firstCorner;
        const int* const order = list.order.data() + piece.firstIndex;
        for (std::size_t i = 0; i + 2 < piece.indexCount; i += 3) {
            const SDL_Vertex &a = corners[order[i]], &b = corners[order[i + 1]],
                             &c = corners[order[i + 2]];
            std::uint64_t sum = look;
            for (const SDL_Vertex* const corner : {&a, &b, &c}) mix(sum, sumOf(*corner));
            const auto cell = [](float pixel, int low, int size) {
                // With a clip from 40 that is 20 wide, pixel 100 becomes 59 and falls into cell 1.
                // This also keeps far-off corners from yielding cells outside the clip.
                const auto highest = static_cast<float>(low + size - 1);
                return static_cast<int>(std::clamp(pixel, static_cast<float>(low), highest)) /
                       cellSize;
            };
            const auto [west, east] = std::minmax({a.position.x, b.position.x, c.position.x});
            const auto [north, south] = std::minmax({a.position.y, b.position.y, c.position.y});
            // One pixel more on each side lets a triangle at the border of a cell count for the
            // neighbour too.
            const int right = cell(east + 1, piece.clip.x, piece.clip.w);
            const int lower = cell(south + 1, piece.clip.y, piece.clip.h);
            for (int y = cell(north - 1, piece.clip.y, piece.clip.h); y <= lower; ++y)
                for (int x = cell(west - 1, piece.clip.x, piece.clip.w); x <= right; ++x)
                    mix(cells[static_cast<std::size_t>(y * columns + x)], sum);
        }
    }
    return cells;
}

// Areas that touch each other become one.
static void addArea(std::vector<SDL_Rect>& areas, SDL_Rect area)
{
    for (std::size_t i = 0; i < areas.size();) {
        // Grown by one pixel, so that areas which only share an edge meet as well: cells at x 0
        // and 32 become one area 64 wide.
        const SDL_Rect around{areas[i].x - 1, areas[i].y - 1, areas[i].w + 2, areas[i].h + 2};
        if (!SDL_HasIntersection(&around, &area)) {
            ++i;
            continue;
        }
        SDL_UnionRect(&areas[i], &area, &area);
        areas.erase(areas.begin() + static_cast<std::ptrdiff_t>(i));
        // The larger area may now touch some that were passed before, so the search starts again.
        i = 0;
    }
    areas.push_back(area);
}

std::vector<SDL_Rect> Canvas::differences(const Cells& cells, const DrawList& list) const
{
    // A new, lost or resized picture is drawn whole. Returning here also keeps the old sums from
    // being compared with a grid of another shape.
    if (!hasSize(picture_.get(), list.width, list.height)) return {list.whole()};
    const int columns = columnsOf(list.width, cellSize);
    std::vector<SDL_Rect> areas;
    for (std::size_t i = 0; i < cells.size(); ++i) {
        if (cells[i] == cells_[i]) continue;
        const int at = static_cast<int>(i);
        // With 40 columns, cell 41 is column 1 of row 1 and starts at pixel 32, 32.
        addArea(areas, {at % columns * cellSize, at / columns * cellSize, cellSize, cellSize});
    }
    return areas;
}

bool Canvas::update(const DrawList& list)
{
    Cells cells = sumUp(list);
    // Must come before the texture is replaced: its old size tells that everything has to be
    // drawn.
    const auto areas = differences(cells, list);
    if (areas.empty()) return false;
    if (!hasSize(picture_.get(), list.width, list.height))
        picture_ = makeTarget(renderer_.get(), list.width, list.height);
    for (const SDL_Rect& area : areas) draw(list, picture_.get(), area);
    cells_ = std::move(cells);
    return true;
}

// --- Drawing

void Canvas::show()
{
    // The picture is to replace what the window held, not to mix with it.
    SDL_SetTextureBlendMode(picture_.get(), SDL_BLENDMODE_NONE);
    SDL_RenderCopy(renderer_.get(), picture_.get(), nullptr, nullptr);
    SDL_RenderPresent(renderer_.get());
}

// Numbers start at 1, since 0 stands for the target itself. A layer is made on first use and again
// when the picture's size changes.
SDL_Texture* Canvas::layer(int number, const DrawList& list)
{
    if (layers_.size() < static_cast<std::size_t>(number))
        layers_.resize(static_cast<std::size_t>(number));
    auto& layer = layers_[static_cast<std::size_t>(number) - 1];
    if (!hasSize(layer.get(), list.width, list.height))
        layer = makeTarget(renderer_.get(), list.width, list.height);
    return layer.get();
}

static void empty(SDL_Renderer* renderer, Uint8 opacity)
{
    SDL_SetRenderDrawColor(renderer, 0, 0, 0, opacity);
    // Without blending the fill overwrites colour and opacity; blended, a fill of opacity 0 would
    // leave the old pixels standing.
    SDL_SetRenderDrawBlendMode(renderer, SDL_BLENDMODE_NONE);
    SDL_RenderFillRect(renderer, nullptr); // no more than the clip
}

// Compares the box around the triangle with the area, so it may let through a triangle that just
// misses, but drops none that overlaps.
static bool meets(const SDL_Vertex& a, const SDL_Vertex& b, const SDL_Vertex& c,
                  const SDL_Rect& area)
{
    const auto meets = [](float one, float two, float three, int low, int size) {
        return std::max({one, two, three}) >= static_cast<float>(low) &&
               std::min({one, two, three}) <= static_cast<float>(low + size);
    };
    return meets(a.position.x, b.position.x, c.position.x, area.x, area.w) &&
           meets(a.position.y, b.position.y, c.position.y, area.y, area.h);
}

void Canvas::draw(const DrawList& list, SDL_Texture* target, const SDL_Rect& area)
{
    SDL_Renderer* const renderer = renderer_.get();
    SDL_SetRenderTarget(renderer, target);
    SDL_RenderSetClipRect(renderer, &area);
    empty(renderer, 255);
    // Remembers the current target, so that it is switched only when a piece needs another.
    SDL_Texture* on = target;
    for (const DrawList::Piece& piece : list.pieces) {
        SDL_Rect clip;
        if (!SDL_IntersectRect(&piece.clip, &area, &clip)) continue;
        SDL_Texture* const ground = piece.layer ? layer(piece.layer, list) : target;
        if (ground != on) SDL_SetRenderTarget(renderer, ground);
        on = ground;
        SDL_RenderSetClipRect(renderer, &clip); // each target has its own
        if (piece.empties) {
            empty(renderer, 0);
            continue;
        }
        const SDL_Vertex* const corners = list.corners.data() + piece.firstCorner;
        // Only the indices are filtered. They still count from the piece's first corner, so the
        // corners are passed on whole.
        order_.clear();
        const int* const order = list.order.data() + piece.firstIndex;
        for (std::size_t i = 0; i + 2 < piece.indexCount; i += 3)
            if (meets(corners[order[i]], corners[order[i + 1]], corners[order[i + 2]], clip))
                order_.insert(order_.end(), order + i, order + i + 3);
        if (order_.empty()) continue;
        SDL_Texture* const filling =
            piece.filling.layer ? layer(piece.filling.layer, list) : piece.filling.texture;
        // The texture's own mode governs textured triangles, the renderer's mode those without a
        // texture, hence both are set.
        if (filling) SDL_SetTextureBlendMode(filling, piece.blend);
        SDL_SetRenderDrawBlendMode(renderer, piece.blend);
        SDL_RenderGeometry(renderer, filling, corners, static_cast<int>(piece.cornerCount),
                           order_.data(), static_cast<int>(order_.size()));
    }
    SDL_RenderSetClipRect(renderer, nullptr);
    SDL_SetRenderTarget(renderer, nullptr);
}

} // namespace engine
