/*
 * Declares the reset that gives the system metrics their usual values again.
 */
#pragma once

void ResetMetrics();
