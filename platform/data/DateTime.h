// Provisional: the whole value library is on its way and replaces this file.
#pragma once
#include <cstdint>
namespace ombrik {
struct TimeSpan {
    std::int64_t T = 0;
    static TimeSpan FromTicks(std::int64_t t) { return {t}; }
    static TimeSpan FromSeconds(double s) { return {std::int64_t(s * 1e7)}; }
};
struct DateTime {
    std::int64_t T = 0;
    static DateTime UnixEpoch() { return {621355968000000000}; }
    std::int64_t ToUnixSeconds() const { return (T - 621355968000000000) / 10000000; }
    friend DateTime operator+(DateTime a, TimeSpan b) { return {a.T + b.T}; }
};
}  // namespace ombrik
