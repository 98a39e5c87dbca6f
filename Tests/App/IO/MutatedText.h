#pragma once

#include <functional>
#include <string>
#include <vector>

// Hands so many damaged copies of the samples to `read`, which must not take long over any.
//
// For a long run, best under the sanitizers, MUTATED_FILES gives another count. MUTATION_SEED is the number of the
// first file, and MUTATION_COPY names a file that gets each before it is read.
void ReadMutations(const std::vector<std::string>& samples, unsigned count,
                   const std::function<void(const std::string& text)>& read);
