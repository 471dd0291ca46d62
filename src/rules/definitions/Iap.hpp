#pragma once

#include <string>

namespace define {

// A pack of diamonds for money.
struct Iap
{
    int id = 0;
    std::string name;
    double original_price = 0; // yuan
    double new_price = 0;
    int original_amount = 0;
    int new_amount = 0;
    int present_amount = 0;
    int first_multiple = 0; // how many times over the first purchase counts
    int pack_level = 0;     // 8 the month's card, 0 the pack for one yuan
    int promo_way = 0;

    static void columns(auto& row, auto&& column)
    {
        column("id", row.id);
        column("name", row.name);
        column("original_price", row.original_price);
        column("new_price", row.new_price);
        column("original_amount", row.original_amount);
        column("new_amount", row.new_amount);
        column("present_amount", row.present_amount, 0);
        column("first_multiple", row.first_multiple, 0);
        column("pack_level", row.pack_level);
        column("promo_way", row.promo_way, 0);
    }
};

} // namespace define
