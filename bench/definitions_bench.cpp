#include "engine/Files.hpp"
#include "rules/definitions/Columns.hpp"
#include "rules/definitions/Definitions.hpp"

#include <benchmark/benchmark.h>

#include <map>

// The texts of all definition files, so that neither side is measured with the disk.
static const std::map<std::string, std::string>& texts()
{
    static const auto all = [] {
        std::map<std::string, std::string> read;
        Definitions([&](const std::string& name) {
            return read[name] = engine::readFile(engine::builtResources() / name).value();
        });
        return read;
    }();
    return all;
}

static void parseDefinitionFiles(benchmark::State& state)
{
    texts();
    for (auto _ : state)
        for (const auto& [name, text] : texts())
            benchmark::DoNotOptimize(define::Json::parse(text));
}

// To be held within one and a half times what parsing alone takes.
static void readDefinitions(benchmark::State& state)
{
    texts();
    for (auto _ : state)
        benchmark::DoNotOptimize(
            Definitions([](const std::string& name) { return texts().at(name); }));
}

BENCHMARK(parseDefinitionFiles)->Unit(benchmark::kMillisecond);
BENCHMARK(readDefinitions)->Unit(benchmark::kMillisecond);
