/*
 * Gives the program its entry point, which runs the registered benchmarks.
 */
#include <benchmark/benchmark.h>

BENCHMARK_MAIN();
