/*
 * Hands the command line to the client and returns its result as the exit code.
 */
#include "client/program.h"

int main(int argc, char** argv)
{
    return client::RunClient(argc, argv);
}
