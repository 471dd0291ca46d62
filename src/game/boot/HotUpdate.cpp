/*
 * Fetches the archives of an update one after the other into the writable hot_update folder, which
 * is put first in the file search. initFileList joins the list left on disk with the new names and
 * has to come before updateFiles. That starts a chain in which arrived and failed both lead back
 * to fetchNext, until finish. next_ is the archive at work; those before it have failed or were
 * unpacked early, that is, ahead of one that failed, and stay listed for the next start.
 */
#include "game/boot/HotUpdate.hpp"

#include "engine/Image.hpp"
#include "engine/Label.hpp"
#include "engine/Loop.hpp"
#include "game/common/Consts.hpp"
#include "game/common/Utils.hpp"
#include "mox/Unpacker.hpp"

#include <fmt/format.h>

#include <algorithm>

using namespace engine;

static constexpr const char* listFile = "hot_update/hotUpdateFileList.txt";
static constexpr const char* versionKey = "resourcesVersion";

HotUpdate::HotUpdate(Downloads& downloads, std::string directory)
    : downloads_(downloads),
      directory_(std::move(directory)),
      folder_(loop().files.writable() / "hot_update")
{
    // This works on the folder whose contents are examined next, so it has to come before the
    // check.
    guard([this] { Unpacker::finish(folder_); });
    std::error_code error;
    const bool hasGone = !std::filesystem::exists(folder_ / "resource", error);
    // With init_version 5, a stored 3 is out of date and a stored 7 without its folder has lost
    // its files: both start again from 5. A 7 with its folder stays.
    if (getVersion() < init_version || (getVersion() > init_version && hasGone)) {
        std::filesystem::remove_all(folder_, error);
        AssetsManager::forget(loop().settings, directory_);
        setVersion(init_version);
    }
    loop().files.searchFirst(folder_ / "resource" / "ui");
    loop().files.searchFirst(folder_ / "resource");
}

HotUpdate::~HotUpdate() = default;

int HotUpdate::getVersion() const
{
    return loop().settings.number(versionKey);
}
void HotUpdate::setVersion(int version)
{
    loop().settings.set(versionKey, version);
}

// The name is appended to the download directory and becomes one line of the list. Control
// characters would break that line, a leading slash or ".." could lead out of the directory, and
// the other signs have a meaning of their own in addresses or paths.
bool HotUpdate::harmless(const std::string& name)
{
    const bool plain = std::ranges::none_of(
        name, [](unsigned char letter) { return letter < ' ' || letter == 127; });
    return plain && !name.empty() && name.front() != '/' && name.find("..") == std::string::npos &&
           name.find_first_of(":\\?#%") == std::string::npos;
}

static std::string trimmed(const std::string& line)
{
    constexpr const char* blanks = " \t\r\n\v\f";
    const std::size_t start = line.find_first_not_of(blanks);
    if (start == std::string::npos) return {};
    return line.substr(start, line.find_last_not_of(blanks) - start + 1);
}

// A name that comes twice keeps its first place but loses its early mark, so it is fetched again.
// The first entry is never early, as nothing stands ahead of it.
void HotUpdate::add(const std::string& name, bool early)
{
    if (!harmless(name)) {
        fmt::print("the update names an archive that can't be one; it is left out\n");
        return;
    }
    const auto known = std::ranges::find(pending_, name, &Archive::name);
    if (known == pending_.end())
        pending_.push_back({name, early && !pending_.empty()});
    else
        known->early = false;
}

// In the file, an archive that was unpacked early stands further in.
static constexpr const char* earlyMark = "\t";

bool HotUpdate::initFileList(const std::vector<std::string>& names)
{
    pending_.clear();
    std::error_code error;
    std::filesystem::create_directories(folder_ / "resource", error);
    // The old list is read first, so that what was left over keeps its place ahead of the new
    // archives.
    for (const std::string& line : split(loop().files.readWritten(listFile).value_or(""), "\n"))
        if (line.find(".zip") != std::string::npos) add(trimmed(line), line.starts_with(earlyMark));
    for (const std::string& name : names) add(name);
    return saveList();
}

bool HotUpdate::saveList() const
{
    std::string text;
    for (const Archive& one : pending_) text += (one.early ? earlyMark : "") + one.name + "\n";
    const bool saved = loop().files.write(listFile, text);
    if (!saved) fmt::print("{} can't be written\n", (folder_ / "hotUpdateFileList.txt").string());
    return saved;
}

bool HotUpdate::hasFiles() const
{
    std::error_code none;
    // On an error is_empty returns false, which would pass for having files; hence the second
    // test.
    return !std::filesystem::is_empty(folder_ / "resource", none) && !none;
}

void HotUpdate::setAside()
{
    const std::filesystem::path folder = loop().files.writable() / "hot_update";
    const std::filesystem::path aside = folder.string() + ".broken"; // the last one is enough
    std::error_code error;
    std::filesystem::remove_all(aside, error);
    std::filesystem::rename(folder, aside, error);
    // If the folder can't be renamed it is deleted, so that it doesn't stay in use.
    if (error) std::filesystem::remove_all(folder, error);
}

void HotUpdate::printFileList() const
{
    for (const Archive& one : pending_) fmt::print("{}\n", one.name);
}

void HotUpdate::updateFiles()
{
    showLabels();
    fetchNext();
}

void HotUpdate::showLabels()
{
    Scene* const scene = loop().scenes.current();
    Node* const layer = scene ? scene->find("MainLayer") : nullptr;
    // Without the layer the update runs unseen: progress_ stays empty, and the listener finds no
    // label to write to.
    if (!layer) return;
    constexpr int aboveAll = 10000;
    const auto strip = make<Image>(loop().pictures.frame("loading_back.png"));
    strip->setAnchor({0, 0});
    strip->setPosition(72, 188);
    strip->setSize({560, 54});
    layer->add(strip, aboveAll);
    const auto show = [layer](const char* text, Vec2 place) {
        TextStyle style;
        style.font = Consts::DefaultFont;
        style.size = 30;
        style.outline = 2;
        const auto label = make<Label>(text, style);
        label->setAnchor({0, 0});
        label->setPosition(place);
        layer->add(label, aboveAll);
        return label;
    };
    const auto title = show("资源更新中 ... ", {100, 200});
    const auto progress = show("file   0%", {350, 200});
    progress_ = progress;
    shown_ = {strip, title, progress};
}

void HotUpdate::fetchNext()
{
    while (next_ < pending_.size() && pending_[next_].early) ++next_;
    if (next_ == pending_.size()) return finish();
    const std::string name = pending_[next_].name;
    AssetsManager::Listener listener;
    listener.progress = [this, name](double percent) {
        if (const auto label = progress_.lock())
            label->setText(fmt::format("{}   {:.0f}%", name, percent));
        fmt::print("AssetsManager: {} {:.6f}%\n", name, percent);
    };
    listener.success = [this] { arrived(); };
    listener.error = [this](AssetsManager::Problem problem) { failed(problem); };
    downloader_ =
        std::make_unique<AssetsManager>(downloads_, loop().settings, directory_ + name,
                                        directory_ + "version.html", folder_, std::move(listener));
    downloader_->update();
}

// Say a fails and b, listed after it, arrives: b is marked early and a stays first. On the next
// start b is skipped unless a arrives; then b loses its mark and is fetched again, to be unpacked
// after a.
void HotUpdate::arrived()
{
    downloader_.reset();
    for (std::size_t later = next_ + 1; later < pending_.size(); ++later) {
        pending_[later].early = false;
        AssetsManager::forget(loop().settings, directory_ + pending_[later].name);
    }
    // Erasing the first entry leaves next_ on the following one, whose mark has just been cleared.
    // Behind a failed archive the entry has to stay, marked.
    if (next_ == 0)
        pending_.erase(pending_.begin());
    else
        pending_[next_++].early = true;
    // Saved after each arrival, so that a run that is cut short can go on from here.
    saveList();
    fetchNext();
}

// Its next chance is the next start. Those after it need not wait.
void HotUpdate::failed(AssetsManager::Problem problem)
{
    using Problem = AssetsManager::Problem;
    // Each Problem needs a text here, since at() throws on a missing one.
    static const std::map<Problem, const char*> texts{{Problem::noNewVersion, "no new version"},
                                                      {Problem::network, "network error"},
                                                      {Problem::createFile, "create file error"},
                                                      {Problem::uncompress, "uncompress error"}};
    fmt::print("AssetsManager: {} {}.\n", pending_[next_].name, texts.at(problem));
    // The entry stays in the list. With next_ past 0, later arrivals are marked instead of erased.
    ++next_;
    fetchNext();
}

// finished_ means that no archive is left to try, not that all arrived. The nodes may have gone
// with their scene, hence the locks.
void HotUpdate::finish()
{
    finished_ = true;
    for (const auto& one : shown_)
        if (const auto node = one.lock()) node->setVisible(false);
}
