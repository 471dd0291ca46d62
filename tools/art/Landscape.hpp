#pragma once

#include "Artist.hpp"
#include "Surfaces.hpp"

#include <random>
#include <utility>
#include <vector>

// Land with roads through it, seen from above and a little from the front: a sky or a wall with a
// row of trees or houses before it, then ground, down to the lower edge. Its theme gives the
// colours of ground and road, the sky, what the surface is made of, what stands at the horizon and
// what lies about; `common` has the skies.
class Landscape
{
public:
    using Line = std::vector<std::pair<double, double>>; // counted from the lower left corner

    Landscape(const Artist& artist, const json& common, const json& theme,
              const std::vector<Line>& roads, int width, int height, int seed);

    void setRoadWidth(double width) { roadWidth_ = width; }
    // How much room things leave beside a road.
    void setMargin(double margin) { margin_ = margin; }
    void setHorizon(double fromTop) { horizon_ = fromTop; }

    Canvas paint();
    // What stands so near that it hides the feet of those behind it: a strip for the lower edge.
    Canvas paintFront(int height);

private:
    void paintSky();
    void paintLand();
    void paintRow(double down, double scale, const json& look);
    void paintTrees();
    void paintRises();
    void paintMarks();
    void paintRoads();
    void paintThings();
    void trace(const Line& line, double down);
    double clear(double x, double y) const;
    void add(const json& layer) { artist_.paintLayer(canvas_, layer); }
    double share() { return double(random_() % 100000) / 100000; }

    const Artist& artist_;
    Canvas canvas_;
    double width_;
    double height_;
    double size_; // 1 for a battlefield
    double horizon_ = 190;
    double roadWidth_ = 128;
    double margin_ = 28;
    Color ground_;
    Color road_;
    json sky_;
    Surface surface_;
    std::minstd_rand random_;
    int seed_ = 1;
    std::vector<std::string> tall_;
    std::vector<std::string> small_;
    bool floating_; // what is small hangs in the air
    std::vector<Line> lines_;
};
