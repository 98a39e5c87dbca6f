/*
 * Throws the error that Trapped catches and turns into a code.
 */
#include "Fonts/FontTrap.h"

void RaiseFontError(ScalerError code, const char* message)
{
    throw FontTrap{code, message};
}
