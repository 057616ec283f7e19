import { type ConversionConfig, type JsonSchema, toJsonSchema } from '@valibot/to-json-schema'
import { AI_TOOLS } from '../../contract/assistant/tools'

/** The window forgives more than the model is offered: null for any argument, and the absence of a needed one. */
const AS_OFFERED: ConversionConfig = {
  typeMode: 'output',
  ignoreActions: ['finite', 'check'],
  overrideSchema({ valibotSchema, jsonSchema }) {
    if (valibotSchema.type === 'nullish') return jsonSchema.anyOf?.[0] as JsonSchema
    if (!('entries' in valibotSchema)) return undefined
    const entries = Object.entries(valibotSchema.entries as Record<string, { default?: unknown }>)
    const needed = entries.filter(([, entry]) => entry.default !== undefined)
    return { ...jsonSchema, required: needed.map(([name]) => name) }
  },
}

/** The table of tools as the provider takes it. */
export const PROVIDER_TOOLS = Object.entries(AI_TOOLS).map(([name, { description, parameters }]) => {
  const { $schema: _, ...schema } = toJsonSchema(parameters, AS_OFFERED)
  return { type: 'function', function: { name, description, parameters: schema as object } }
})
