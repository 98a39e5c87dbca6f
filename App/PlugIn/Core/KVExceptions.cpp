/*
 * Names an exception that a plug-in let out, by throwing the caught one again and sorting it by
 * type.
 */
#include "App/PlugIn/Core/KVExceptions.h"

#include "App/System/Failure.h"

#include <cstdio>
#include <exception>

static void Name(const std::string& whose, const char* what)
{
    std::fprintf(stderr, "%s has let out an exception: %s\n", whose.c_str(), what);
}

void KVNameException(const std::string& whose)
{
    try {
        // Throws the exception being handled; if there were none, this would end the program.
        throw;
    } catch (const RaisedFailure&) {
        throw;
    } catch (const std::bad_alloc& lack) {
        Name(whose, lack.what());
        if (GetScratchLevel() != 0)
            throw; // the trap tells the user
    } catch (const std::exception& other) {
        Name(whose, other.what());
    } catch (...) {
        Name(whose, "one that says nothing");
    }
}
