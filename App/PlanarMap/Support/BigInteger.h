#pragma once

#include <cstdint>

// Two's-complement integers of n 32-bit digits, the most significant first. Callers own the digits.
// Results wrap; only mpiset tells when it cuts something off. The engine's geometry computes with the
// machine's own wide integers where these are enough.

constexpr int32_t IPLCINTS = 2; // digits of a parameter value's numerator and denominator

int32_t mpilen(const uint32_t* x, int32_t n); // significant digits, at least 1
int32_t mpiseti(uint32_t* x, int32_t n, int32_t v);
int32_t mpiset(uint32_t* x, int32_t n, const uint32_t* y, int32_t m); // 1 when x cannot hold y
int32_t mpisetd(uint32_t* x, int32_t n, double d);                    // n = 2
int32_t mpisgn(const uint32_t* x, int32_t n);
int32_t mpicmp(const uint32_t* a, int32_t na, const uint32_t* b, int32_t nb);

int32_t mpineg(uint32_t* x, int32_t n);
int32_t mpiadd(uint32_t* x, int32_t n, const uint32_t* y, int32_t m);                    // n >= m
int32_t mpisub(uint32_t* x, int32_t n, const uint32_t* y, int32_t m);                    // n >= m
int32_t mpimul(uint32_t* z, const uint32_t* x, int32_t n, const uint32_t* y, int32_t m); // z has n + m digits
int32_t mpishf(uint32_t* x, int32_t n, int32_t s); // left for s > 0, arithmetically right for s < 0

// Floor division: r takes the divisor's sign. q needs room for n + 1 digits, r has m; answers the
// number of digits in q, or 0 for a divisor of 0.
int32_t mpidiv(uint32_t* q, uint32_t* r, const uint32_t* x, int32_t n, const uint32_t* y, int32_t m);
// Of two numbers that are not negative; both are overwritten, q has room for n + 1 digits.
int32_t mpigcd(uint32_t* q, uint32_t* r, uint32_t* a, uint32_t* b, int32_t n);

// a * b / d rounded to the nearest integer, halves upward; d is not 0.
int32_t mpimuldiv1(int32_t a, int32_t b, int32_t d);
