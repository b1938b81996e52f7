/*
 * Turns whole files into strings and back through POSIX descriptors. Both directions note the
 * errno of a failure in a local variable and close the descriptor before Fail throws, since later
 * calls may change errno. ReadJson builds on Read and puts the file's name before a parse error.
 * Write fills a neighbour called ".new" and moves it over the old file by rename as its last step.
 */
#include "engine/Files.h"
#include <cerrno>
#include <cstring>
#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

namespace {
[[noreturn]] void Fail(const Files::Path& file, std::string_view why) {
    throw std::runtime_error(file.string() + ": " + std::string(why));
}
} // namespace

bool Files::IsPlainName(std::string_view name) {
    return !name.empty() && std::ranges::all_of(name, [](char c) {
        return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '_' || c == '-';
    });
}

std::string Files::Read(const Path& file) {
    const int in = open(file.c_str(), O_RDONLY | O_CLOEXEC);
    if (in < 0) Fail(file, std::strerror(errno));
    struct stat about{};
    fstat(in, &about);
    std::string text(std::size_t(about.st_size) + 1, '\0'); // so the second reading finds the end
    std::size_t size = 0;
    int problem = 0;
    for (ssize_t got = 1; got != 0 && !problem;) {
        // A file of 10 bytes gets room for 11: the first read brings 10, the second 0. Doubling is
        // for a file that grew meanwhile, or whose size was given as 0.
        if (size == text.size()) text.resize(2 * size);
        got = read(in, text.data() + size, text.size() - size);
        if (got > 0) size += std::size_t(got);
        if (got < 0 && errno != EINTR) problem = errno;
    }
    close(in);
    if (problem) Fail(file, std::strerror(problem));
    text.resize(size);
    return text;
}

Json Files::ReadJson(const Path& file) {
    const std::string text = Read(file);
    try {
        return Json::Parse(text);
    } catch (const JsonError& error) {
        Fail(file, error.what());
    }
}

void Files::Write(const Path& file, std::string_view text) {
    std::error_code error;
    std::filesystem::create_directories(file.parent_path(), error);
    const Path fresh = file.string() + ".new";
    const int out = open(fresh.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0644);
    if (out < 0) Fail(file, std::strerror(errno));
    int problem = 0;
    while (!text.empty() && !problem) {
        const auto written = write(out, text.data(), text.size());
        if (written >= 0)
            text.remove_prefix(std::size_t(written));
        else if (errno != EINTR)
            problem = errno;
    }
    // Must come before the rename: otherwise a power cut could leave the file's name on data that
    // never reached the disk.
    if (!problem && fsync(out) != 0) problem = errno;
    if (close(out) != 0 && !problem) problem = errno;
    if (!problem && rename(fresh.c_str(), file.c_str()) != 0) problem = errno;
    if (!problem) return;
    unlink(fresh.c_str());
    Fail(file, std::strerror(problem));
}
