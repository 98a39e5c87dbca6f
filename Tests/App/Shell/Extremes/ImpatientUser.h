#pragma once

#include "App/Art/UserInterface.h"

#include <algorithm>
#include <ctime>

// Somebody who presses Cancel when the model's long work takes a second. While one exists, the work's polls pass
// through it, and it measures how long an answer would have been waited for. Times are those of the processor.
class ImpatientUser : public UserInterface {
public:
    ImpatientUser() { userInterface = this; }
    ~ImpatientUser() override { userInterface = &program; }
    ImpatientUser(const ImpatientUser&) = delete;
    ImpatientUser& operator=(const ImpatientUser&) = delete;

    // Until `work` is done, the longest time between two polls, in seconds.
    template<class Work>
    double LongestWaitDuring(const Work& work)
    {
        longest = 0;
        start = lastPoll = std::clock();
        work();
        Poll();
        return static_cast<double>(longest) / CLOCKS_PER_SEC;
    }

    bool ProgressPollCancel() override;

    int32_t ProgressGetValue() override { return program.ProgressGetValue(); }
    void ProgressSetValue(int32_t value) override { program.ProgressSetValue(value); }
    void ProgressAdd(int32_t steps) override { program.ProgressAdd(steps); }
    void ProgressSetTotal(int32_t total) override { program.ProgressSetTotal(total); }
    void ProgressSetMessage(int message) override { program.ProgressSetMessage(message); }
    void ProgressSetMessageDirect(int message, int32_t total) override
    {
        program.ProgressSetMessageDirect(message, total);
    }
    void BeginBusyCursor() override { program.BeginBusyCursor(); }
    void SpinBusyCursor() override { program.SpinBusyCursor(); }
    void EndBusyCursor() override { program.EndBusyCursor(); }
    bool Confirm(int question) override { return program.Confirm(question); }
    void ErrorAlert(int error) override { program.ErrorAlert(error); }
    void FailureAlert(int failure) override { program.FailureAlert(failure); }
    void NoMemoryAlert() override { program.NoMemoryAlert(); }
    std::string LoadUIString(int group, int index) override { return program.LoadUIString(group, index); }
    std::string UserColorsPath() override { return program.UserColorsPath(); }
    std::string FactoryColorsPath() override { return program.FactoryColorsPath(); }
    void RefreshCustomColors() override { program.RefreshCustomColors(); }

private:
    void Poll()
    {
        const std::clock_t now = std::clock();
        longest = std::max(longest, now - lastPoll);
        lastPoll = now;
    }

    UserInterface& program = *userInterface;
    std::clock_t start = 0;
    std::clock_t lastPoll = 0;
    std::clock_t longest = 0;
};
