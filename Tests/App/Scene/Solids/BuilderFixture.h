#pragma once

#include "App/Art/UserInterface.h"
#include "Tests/App/Scene/Solids/SampleSolids.h"
#include "Tests/App/Scene/Solids/SolidMeasures.h"

#include <utility>
#include <vector>

using Solid = std::unique_ptr<GObject>;

// Plays the user of the builders, and writes down what they ask and tell.
class BuilderFixture : public testing::Test, public UserInterface {
protected:
    BuilderFixture() : before(std::exchange(userInterface, this)) {}
    ~BuilderFixture() override { userInterface = before; }

    bool Confirm(int question) override
    {
        asked.push_back(question);
        return agrees;
    }
    void FailureAlert(int failure) override { told.push_back(failure); }
    std::string LoadUIString(int, int) override { return "face"; }

    bool agrees = false;
    std::vector<int> asked;
    std::vector<int> told;

private:
    UserInterface* before;
};

// Of what the art encloses, and of that area weighted with its distance from x = 0.
struct PlaneMeasures {
    explicit PlaneMeasures(Art& art);

    double area = 0;
    double moment = 0;
};
