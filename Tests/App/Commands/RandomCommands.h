#pragma once

#include "Tests/App/Art/RandomArt.h"
#include "Tests/App/Commands/TestWindow.h"

#include <random>

// A window on a random document, and commands of all kinds for it.
class RandomCommands {
public:
    virtual ~RandomCommands() = default;

    virtual void SelectSomething() = 0;
    // The same number gives the same command while the document stays as it is. Null when it does not apply.
    Command* NewCommand(unsigned number);

    virtual PaintAttributeTable& Attributes() = 0;
    TestWindow& Window() { return *window; }

protected:
    explicit RandomCommands(unsigned seed) : art(seed), random(seed) {}

    virtual Command* NewCommandOfItsKind() = 0;

    int Below(int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); }
    bool Chance(int percent) { return Below(100) < percent; }
    float Between(float low, float high) { return low + (high - low) * static_cast<float>(Below(1000)) / 1000; }
    template<class T>
    T* OneOf(const std::vector<T*>& all)
    {
        return all.empty() ? nullptr : all[static_cast<std::size_t>(Below(static_cast<int>(all.size())))];
    }

    RandomArt art;
    std::unique_ptr<TestWindow> window;

private:
    Command* NewCommonCommand();
    Matrix4 SomeMatrix();

    std::mt19937 random;
};

std::unique_ptr<RandomCommands> CommandsOnArtwork(unsigned seed);
std::unique_ptr<RandomCommands> CommandsOnScene(unsigned seed);
