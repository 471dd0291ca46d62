/*
 * Makes files and skips those that exist and whose key still matches the one recorded in art.made.
 * The add methods only store jobs, each with a fingerprint of its description and of the running
 * program; drawing waits for run(). There, up to four threads take the due jobs, and the keys of
 * finished files go back into the record. A sheet is one such job, which packs its pictures into a
 * single image and lists their positions.
 */
#include "Workshop.hpp"

#include "Names.hpp"

#include <fmt/format.h>

#include <atomic>
#include <fstream>
#include <iterator>
#include <mutex>
#include <stdexcept>
#include <thread>

static std::string readText(const std::filesystem::path& path)
{
    // A file that can't be opened gives an empty text, not an error; run() relies on this when
    // there is no record yet.
    std::ifstream file(path, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}

static std::string fingerprint(const std::string& text)
{
    return fmt::format("{:016x}", std::hash<std::string>()(text));
}

// The artist is kept by reference and must outlive the workshop. Linux shows the running program's
// own file under /proc/self/exe, so a changed build changes every key.
Workshop::Workshop(const Artist& artist, std::filesystem::path target)
    : artist_(artist),
      target_(std::move(target)),
      tool_(fingerprint(readText("/proc/self/exe")))
{}

void Workshop::add(std::string file, const json& description, std::function<void()> make)
{
    if (!files_.insert(file).second)
        throw std::runtime_error(fmt::format("{}: two recipes make it", file));
    jobs_.push_back({std::move(file), fingerprint(description.dump() + tool_), std::move(make)});
}

void Workshop::addPicture(const std::string& file, const json& picture, int size)
{
    // The styles are part of the description, so changing one makes all pictures and sheets due.
    // The job runs later, so it holds copies of its arguments.
    add(file, {picture, size, artist_.styles()},
        [this, file, picture, size] { artist_.paint(picture, size).save(target_ / file); });
}

void Workshop::addText(const std::string& file, const std::string& text)
{
    add(file, text, [this, file, text] {
        std::filesystem::create_directories((target_ / file).parent_path());
        std::ofstream(target_ / file) << text;
    });
}

struct Piece
{
    std::string name;
    Canvas canvas;
    json slices;
    int x = 0;
    int y = 0;
};

// A picture that can be pressed has three looks: as it is, held (darker) and dimmed (grey).
static void addPieces(std::vector<Piece>& pieces, const Artist& artist, const std::string& name,
                      const json& picture, int size)
{
    const Canvas canvas = artist.paint(picture, size);
    const json slices = artist.slices(picture);
    pieces.push_back({name, canvas, slices});
    // Asking a json value that isn't an object for a key would throw, hence the check before it.
    if (!picture.is_object() || !picture.value("press", false)) return;
    const std::string stem = name.substr(0, name.rfind('.'));
    Canvas held = canvas.copy(), dimmed = canvas.copy();
    held.recolour(0, 1.05, 0.82);
    dimmed.recolour(0, 0.08, 0.9);
    pieces.push_back({stem + "_held.png", held, slices});
    pieces.push_back({stem + "_dimmed.png", dimmed, slices});
}

static void makeSheet(const Artist& artist, const std::filesystem::path& path, const json& sheet)
{
    std::vector<Piece> pieces;
    const json pictures = spreadNames(sheet.at("pictures"));
    for (const auto& [name, picture] : pictures.items())
        addPieces(pieces, artist, name, picture, sheet.value("size", 96));
    int area = 0, width = 256;
    for (const Piece& piece : pieces) {
        // Each piece counts with a free pixel on every side. Twenty pictures of 96 by 96 need 20 *
        // 98 * 98 = 192080, so the width doubles from 256 to 512, whose square is 262144.
        area += (piece.canvas.width() + 2) * (piece.canvas.height() + 2);
        while (width < piece.canvas.width() + 2) width *= 2;
    }
    while (width * width < area) width *= 2;

    // In rows, the tallest first.
    std::vector<Piece*> order;
    // Only pointers are sorted, so the list below keeps the recipe's order. They point into
    // pieces, which must not grow from here on.
    for (Piece& piece : pieces) order.push_back(&piece);
    std::ranges::stable_sort(order, std::greater(),
                             [](Piece* piece) { return piece->canvas.height(); });
    int x = 1, y = 1, row = 0;
    for (Piece* piece : order) {
        // At width 512, pictures of 96 start at 1, 99, 197, 295 and 393; a sixth at 491 would end
        // past the edge and opens a new row. The width chosen above lets even the widest piece fit
        // at 1.
        if (x + piece->canvas.width() + 1 > width) x = 1, y += row + 2, row = 0;
        piece->x = x, piece->y = y;
        x += piece->canvas.width() + 2;
        row = std::max(row, piece->canvas.height());
    }

    Canvas all(width, y + row + 1);
    const std::string image = path.stem().string() + ".png";
    json list{{"image", image}};
    if (sheet.contains("more")) list["more"] = sheet["more"];
    for (const Piece& piece : pieces) {
        cairo_set_source_surface(all.pen(), piece.canvas.surface(), piece.x, piece.y);
        cairo_paint(all.pen());
        list["frames"][piece.name] = {piece.x, piece.y, piece.canvas.width(),
                                      piece.canvas.height()};
        if (!piece.slices.is_null()) list["slices"][piece.name] = piece.slices;
    }
    all.save(path.parent_path() / image);
    std::ofstream(path) << list.dump() << '\n';
}

void Workshop::addSheet(const std::string& file, const json& sheet)
{
    add(file, {sheet, artist_.styles()},
        [this, file, sheet] { makeSheet(artist_, target_ / file, sheet); });
}

int Workshop::run()
{
    const auto record = target_ / "art.made";
    // Without exceptions, a missing or broken record parses to a value that is no object, and
    // everything becomes due.
    const json before = json::parse(readText(record), nullptr, false);
    json made = json::object();
    std::vector<const Job*> due;
    for (const Job& job : jobs_) {
        if (before.is_object() && before.value(job.file, "") == job.key &&
            std::filesystem::exists(target_ / job.file))
            made[job.file] = job.key;
        else
            due.push_back(&job);
    }

    std::atomic<size_t> next = 0;
    std::mutex mutex;
    std::string faults;
    const auto work = [&] {
        // The atomic counter hands each index to one thread only; the lock further down guards
        // made and faults.
        for (size_t i; (i = next++) < due.size();) {
            std::string fault;
            try {
                due[i]->make();
            } catch (const std::exception& error) {
                fault = fmt::format("{}: {}\n", due[i]->file, error.what());
            }
            const std::lock_guard lock(mutex);
            faults += fault;
            if (fault.empty()) made[due[i]->file] = due[i]->key;
        }
    };
    {
        // Leaving this block joins the threads, so made and faults are complete when read below.
        // The clamp also covers a hardware count of 0, which means unknown.
        std::vector<std::jthread> threads;
        for (unsigned i = 0; i < std::clamp(std::thread::hardware_concurrency(), 1u, 4u); ++i)
            threads.emplace_back(work);
    }
    // Written before the throw, so that finished work is kept and only failed files are due again.
    std::ofstream(record) << made.dump(1) << '\n';
    if (!faults.empty()) throw std::runtime_error(faults);
    return int(due.size());
}
