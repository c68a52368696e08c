// Fixed point beside double code that does the same. Every number depends on the one before, as in a battle step.
#include <benchmark/benchmark.h>

#include <cmath>

#include "core/fvector.h"
#include "core/random.h"

namespace core {
namespace {

// Offers just what the templates below use of FVector2: brace initialisation, addition, Magnitude
// and Normalize. Normalize divides by the length without a test for zero, so callers must pass a
// vector that has one.
struct DoubleVector {
  double X, Y;
  double Magnitude() const { return std::sqrt(X * X + Y * Y); }
  DoubleVector Normalize() const {
    double length = Magnitude();
    return {X / length, Y / length};
  }
  friend DoubleVector operator+(DoubleVector a, DoubleVector b) { return {a.X + b.X, a.Y + b.Y}; }
};

// These overloads let Sine and ArcTangent use one spelling for both number types; the argument's
// type picks the function.
double Sin(double x) { return std::sin(x); }
FInt Sin(FInt x) { return FInt::Sin(x); }
double Atan2(double y, double x) { return std::atan2(y, x); }
FInt Atan2(FInt y, FInt x) { return FInt::Atan2(y, x); }

// Both types go through float, so double code and fixed point start from the same rounded value.
template <class T>
T From(double value) {
  return T(static_cast<float>(value));
}

// Runs step(result, value) over 1024 values between 0.5 and 40.
template <class Value, class Result, class Step>
void Run(benchmark::State& state, Result result, Step step) {
  std::array<Value, 1024> values;
  SubtractiveRandom random(1);
  // The fixed seed gives each benchmark the same values. A sample of 0.5 becomes 0.5 + 39.5 * 0.5
  // = 20.25.
  for (Value& value : values) value = From<Value>(0.5 + 39.5 * random.NextSample());
  for (auto _ : state) {
    // The result feeds the next step and is carried on into the next iteration, so the steps can't
    // be done side by side.
    for (Value value : values) result = step(result, value);
    benchmark::DoNotOptimize(result);
  }
  // One iteration counts as 1024 items, which makes the reported rate one of single steps.
  state.SetItemsProcessed(state.iterations() * values.size());
}

template <class T>
void Add(benchmark::State& state) {
  Run<T>(state, T(0), [](T sum, T value) { return sum + value; });
}
template <class T>
void Multiply(benchmark::State& state) {
  T small = From<T>(0.01);
  // The factor of 0.01 keeps the product bounded: with values up to 40 it settles below 40 / 0.99,
  // about 40.4.
  Run<T>(state, T(1), [=](T product, T value) { return product * small + value; });
}
template <class T>
void Compare(benchmark::State& state) {
  Run<T>(state, T(0), [](T largest, T value) { return largest < value ? value : largest; });
}
template <class T, class Vector>
void Length(benchmark::State& state) {
  Run<T>(state, T(0), [](T sum, T value) { return sum + Vector{value, T(3)}.Magnitude(); });
}
template <class T, class Vector>
void Normalise(benchmark::State& state) {
  // The result is a vector while the values are numbers, which is why Run takes the two types
  // apart. The fixed 3 keeps the length at 3 or more, so Normalize never divides by zero.
  Run<T>(state, Vector{T(0), T(0)}, [](Vector sum, T value) { return sum + Vector{value, T(3)}.Normalize(); });
}
template <class T>
void Sine(benchmark::State& state) {
  Run<T>(state, T(0), [](T sum, T value) { return sum + Sin(value); });
}
template <class T>
void ArcTangent(benchmark::State& state) {
  Run<T>(state, T(0), [](T sum, T value) { return sum + Atan2(value, T(3)); });
}

BENCHMARK(Add<double>);
BENCHMARK(Add<FInt>);
BENCHMARK(Multiply<double>);
BENCHMARK(Multiply<FInt>);
BENCHMARK(Compare<double>);
BENCHMARK(Compare<FInt>);
BENCHMARK(Length<double, DoubleVector>);
BENCHMARK(Length<FInt, FVector2>);
BENCHMARK(Normalise<double, DoubleVector>);
BENCHMARK(Normalise<FInt, FVector2>);
BENCHMARK(Sine<double>);
BENCHMARK(Sine<FInt>);
BENCHMARK(ArcTangent<double>);
BENCHMARK(ArcTangent<FInt>);

void MillionDraws(benchmark::State& state) {
  LCG random(180);
  for (auto _ : state) {
    // Each draw is kept from being optimised away. With a million draws in an iteration, the
    // milliseconds shown equal nanoseconds for one draw.
    for (int i = 0; i < 1'000'000; ++i) benchmark::DoNotOptimize(random.Range(FInt(0), FInt(10)));
  }
}
BENCHMARK(MillionDraws)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace core
