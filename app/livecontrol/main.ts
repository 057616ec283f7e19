import './device-link'
