#include "net/SchemaCatalogue.h"

// The message lists of all families. Each is defined in its pt_NN.cpp.
using Family = std::span<const Schema *const>;
extern const Family pt_10, pt_11, pt_12, pt_13, pt_15, pt_16, pt_21, pt_23, pt_24, pt_28, pt_30, pt_40, pt_45, pt_52,
	pt_58;

SchemaCatalogue::SchemaCatalogue()
{
	for(const Family &family :
		{pt_10, pt_11, pt_12, pt_13, pt_15, pt_16, pt_21, pt_23, pt_24, pt_28, pt_30, pt_40, pt_45, pt_52, pt_58})
		for(const Schema *schema : family) {
			auto &schemas = schema->fromServer ? serverSchemas : clientSchemas;
			schemas[schema->command] = schema;
		}
}
