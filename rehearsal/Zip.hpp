/*
 * Writes a list of files and links to a new zip archive by means of libarchive.
 */
#pragma once

#include <archive.h>
#include <archive_entry.h>

#include <filesystem>
#include <string>
#include <vector>

// A file in an archive, or a link.
struct Entry
{
    std::string name;
    std::string text;
    // Empty for a regular file; otherwise the entry becomes a symbolic link to this path.
    std::string linkTo = {};
};

inline void writeZip(const std::filesystem::path& path, const std::vector<Entry>& entries)
{
    archive* const zip = archive_write_new();
    archive_write_set_format_zip(zip);
    archive_write_open_filename(zip, path.c_str());
    for (const Entry& one : entries) {
        archive_entry* const entry = archive_entry_new();
        archive_entry_set_pathname(entry, one.name.c_str());
        archive_entry_set_filetype(entry, one.linkTo.empty() ? AE_IFREG : AE_IFLNK);
        if (!one.linkTo.empty()) archive_entry_set_symlink(entry, one.linkTo.c_str());
        archive_entry_set_perm(entry, 0644);
        // The size has to be known before the header is written, and libarchive takes no more data
        // than it says.
        archive_entry_set_size(entry, static_cast<la_int64_t>(one.text.size()));
        archive_write_header(zip, entry);
        archive_write_data(zip, one.text.data(), one.text.size());
        archive_entry_free(entry);
    }
    // This also closes the archive and writes its directory, without which the zip isn't complete.
    archive_write_free(zip);
}
