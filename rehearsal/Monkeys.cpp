/*
 * Runs random walks one after another, each in a forked child, so that a crash or a hang ends only
 * that walk. The child tells its lines through a pipe; the parent keeps the last of them, counts
 * them by scene and then collects the exit status. From a bad end it makes a report with the
 * command that repeats the walk.
 */
#include "rehearsal/Monkeys.hpp"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <cerrno>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <deque>
#include <map>
#include <poll.h>
#include <stdexcept>
#include <sys/wait.h>
#include <unistd.h>

// A finding comes back sooner the shorter the walk to it is.
static constexpr int longestWalk = 2000;
static constexpr std::size_t rememberedLines = 40;

// Ends as a program does, so that leaks are looked for.
[[noreturn]] static void walkAlone(const Monkey::Walk& walk, int diary)
{
    const auto tell = [diary](const std::string& line) {
        fmt::print("{}\n", line); // among what the game itself says
        // Written straight to the pipe without a buffer, so what was told before a crash still
        // reaches the parent.
        if (::write(diary, (line + '\n').data(), line.size() + 1) < 0) std::_Exit(EXIT_FAILURE);
    };
    std::string fault;
    try {
        fault = Monkey(walk, tell).play();
    } catch (const std::exception& error) {
        fault = error.what();
    }
    if (!fault.empty()) tell("FOUND: " + fault);
    std::exit(fault.empty() ? EXIT_SUCCESS : EXIT_FAILURE);
}

// What a monkey has told: "#12 MainScene: waits for 6 s".
struct Diary
{
    std::deque<std::string> last;
    std::map<std::string, int> steps; // by scene

    void add(const std::string& line)
    {
        last.push_back(line);
        if (last.size() > rememberedLines) last.pop_front();
        const auto scene = line.find(' ');
        // In "#12 MainScene: waits for 6 s" the space is at 3 and the colon at 13, which leaves 9
        // characters: "MainScene".
        if (line.starts_with('#')) ++steps[line.substr(scene + 1, line.find(':') - scene - 1)];
    }
};

// Reads until the writer is gone or stands still.
static Diary readDiary(int from, pid_t monkey, std::chrono::seconds longestSilence)
{
    Diary diary;
    std::string rest;
    std::array<char, 1 << 16> buffer;
    for (;;) {
        pollfd waiting{from, POLLIN, 0};
        // The time starts anew with each read, so it limits the silence and not the length of the
        // walk.
        if (poll(&waiting, 1, static_cast<int>(longestSilence.count()) * 1000) == 0) {
            kill(monkey, SIGKILL);
            diary.add(fmt::format("FOUND: no end of this after {} s", longestSilence.count()));
            return diary;
        }
        const auto size = read(from, buffer.data(), buffer.size());
        if (size <= 0) return diary;
        // A read may end in the middle of a line; the piece stays here until its line break
        // arrives.
        rest.append(buffer.data(), static_cast<std::size_t>(size));
        for (std::size_t end; (end = rest.find('\n')) != std::string::npos; rest.erase(0, end + 1))
            diary.add(rest.substr(0, end));
    }
}

static std::string describe(const Monkey::Walk& walk, const Diary& diary, int status)
{
    std::string text = fmt::format("Walk {} ended badly. What happened last:\n", walk.seed);
    int step = 0;
    for (const std::string& line : diary.last) {
        text += "  " + line + '\n';
        // The last numbered line wins, so the repeated walk is only as long as it has to be.
        if (line.starts_with('#')) step = std::atoi(line.c_str() + 1);
    }
    // Without a last line that says FOUND, only the exit status can tell what happened.
    if (diary.last.empty() || !diary.last.back().starts_with("FOUND"))
        text += WIFSIGNALED(status)
                    ? fmt::format("FOUND: a crash ({})\n", strsignal(WTERMSIG(status)))
                    : fmt::format("FOUND: what stands above (status {})\n", WEXITSTATUS(status));
    return text + fmt::format("Again: rehearse --monkey {} {} {}\n", walk.seed, step, walk.screen);
}

Report letPlay(const Monkey::Walk& walk, std::chrono::seconds longestSilence)
{
    std::array<int, 2> pipe;
    if (::pipe(pipe.data()) != 0) throw std::runtime_error(std::strerror(errno));
    std::fflush(nullptr); // or both processes write it
    const pid_t monkey = fork();
    if (monkey < 0) throw std::runtime_error(std::strerror(errno));
    if (monkey == 0) {
        close(pipe[0]);
        walkAlone(walk, pipe[1]);
    }
    // While the parent holds this end open, reading would never come to the end of the pipe.
    close(pipe[1]);
    const Diary diary = readDiary(pipe[0], monkey, longestSilence);
    close(pipe[0]);
    int status = 0;
    // Waited for only after reading, as a child facing a full pipe could not finish.
    waitpid(monkey, &status, 0);
    return {status == 0 ? "" : describe(walk, diary, status), diary.steps};
}

bool findsNothing(std::uint32_t seed, int steps, const std::string& screen)
{
    std::map<std::string, int> taken;
    for (int sum = 0; steps == 0 || sum < steps; ++seed) {
        // For 5000 steps the walks take 2000, 2000 and 1000, each with the next seed; 0 goes on
        // until something is found.
        const int next = steps == 0 ? longestWalk : std::min(longestWalk, steps - sum);
        const Report report = letPlay({seed, next, screen});
        if (!report.found.empty()) {
            fmt::print(stderr, "{}", report.found);
            return false;
        }
        sum += next;
        fmt::print(stderr, "Walk {}: nothing found. {} steps so far:", seed, sum);
        for (const auto& [scene, number] : report.steps) taken[scene] += number;
        for (const auto& [scene, number] : taken) fmt::print(stderr, " {} {}", scene, number);
        fmt::print(stderr, "\n");
    }
    return true;
}
