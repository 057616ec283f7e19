import type { DriverGroup } from '../../../contract/driver-group'
import { newDriverGroup } from './driver-groups'

/** For tests and benchmarks: a new group with other values, also such as only a broken file holds. */
export const exampleGroup = (fields: object = {}): DriverGroup => ({ ...newDriverGroup(), ...fields })
