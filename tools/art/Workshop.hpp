#pragma once

#include "Artist.hpp"

#include <filesystem>
#include <functional>
#include <set>
#include <string>
#include <vector>

// The list of all files to make, and what each is made from. A file is made when it is missing or
// when its description, or this tool, has changed since; all run on as many threads as there are.
class Workshop
{
public:
    Workshop(const Artist& artist, std::filesystem::path target);

    const Artist& artist() const { return artist_; }
    const std::filesystem::path& target() const { return target_; }

    // `make` writes `file` (and what belongs to it); `description` is all that it depends on.
    void add(std::string file, const json& description, std::function<void()> make);

    // A picture with a file of its own.
    void addPicture(const std::string& file, const json& picture, int size = 112);
    // Many in one file: NAME.png, and NAME.plist that says where each is. Keys: "size" of its
    // pictures unless they say another, "pictures" by name, "more" sheets to load with it.
    void addSheet(const std::string& file, const json& sheet);
    void addText(const std::string& file, const std::string& text);

    // Makes what is due; returns how many files that were.
    int run();

private:
    struct Job
    {
        std::string file;
        std::string key;
        std::function<void()> make;
    };

    const Artist& artist_;
    std::filesystem::path target_;
    std::string tool_; // changes with every build of this program
    std::vector<Job> jobs_;
    std::set<std::string> files_;
};
