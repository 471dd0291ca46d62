#pragma once

#include <string>

namespace define {

// A chapter of the campaign. Those of one type form a chain.
struct Chapter
{
    int chapter_id = 0;
    std::string chapter_name;
    int type = 0;    // pb::DefineChapterItem::Type
    int prev_id = 0; // 0 at the ends of the chain
    int next_id = 0;
    std::string img;

    static void columns(auto& row, auto&& column)
    {
        column("chapter_id", row.chapter_id);
        column("chapter_name", row.chapter_name);
        column("type", row.type);
        column("prev_id", row.prev_id);
        column("next_id", row.next_id);
        column("img", row.img);
    }
};

} // namespace define
